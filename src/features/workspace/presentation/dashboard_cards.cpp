#include "features/workspace/presentation/dashboard_cards.h"

#include "core/widgets/icon_label.h"
#include "core/widgets/pill.h"
#include "core/widgets/text_label.h"
#include "core/widgets/tool_tip.h"
#include "features/workspace/presentation/dashboard_icons.h"

#include <QBoxLayout>
#include <QPainter>
#include <QPainterPath>

namespace {

constexpr int stripHeight = 3;
const QColor artistColor = withOpacity(0xFF34D399, 0.8);

QWidget *inRow(std::initializer_list<QWidget *> parts, int stretched) {
    auto *widget = new QWidget;
    auto *row = new QHBoxLayout(widget);
    row->setSpacing(6);
    int place = 0;
    for (QWidget *part : parts) row->addWidget(part, place++ == stretched ? 1 : 0);
    return widget;
}

AppIcon iconOfStatus(const QString &word) {
    constexpr std::pair<const char *, AppIcon> icons[] = {
        {"Paid", AppIcon::checkCircle}, {"Outstanding", AppIcon::pending}, {"Draft", AppIcon::edit},
        {"Issued", AppIcon::document},  {"Sent", AppIcon::send},           {"Signed", AppIcon::signature}};
    for (const auto &[name, icon] : icons)
        if (word == QLatin1String(name)) return icon;
    return AppIcon::info;
}

// The colours of a status are those of light on a dark ground. On a light one its word would be too faint.
QColor wordColor(const QColor &status) {
    if (AppTheme::current().isDark()) return status;
    return QColor::fromHslF(status.hslHueF(), status.hslSaturationF(), 0.3F);
}

} // namespace

// "Tour: Northern Lights", of which the part before the colon stands out.
class ContextLine : public QWidget {
public:
    ContextLine()
        : head(new TextLabel(
              {}, {.role = TextRole::bodySmall, .color = &AppTheme::onSurface, .weight = 700, .maxLines = 1})),
          rest(new TextLabel({}, {.role = TextRole::bodySmall, .color = &AppTheme::hint, .maxLines = 1})) {
        auto *row = new QHBoxLayout(this);
        row->setSpacing(Space::xs);
        head->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Preferred);
        row->addWidget(head);
        row->addWidget(rest, 1);
    }
    void setText(const QString &text) {
        const qsizetype colon = text.indexOf(':');
        head->setText(colon < 0 ? text : text.left(colon + 1));
        rest->setText(colon < 0 ? QString() : text.mid(colon + 1).trimmed());
    }

private:
    TextLabel *const head, *const rest;
};

DashboardCard::DashboardCard(QWidget *content)
    : Card({.shadows = AppStyles::shadowSubtle()}), area(new AppTapArea(content, {.borderRadius = Radius::card})) {
    (new QVBoxLayout(this))->addWidget(area);
}

void DashboardCard::setStatusColor(const QColor &color) {
    statusColor = color;
    colorStatus(wordColor(color));
}

void DashboardCard::changeEvent(QEvent *event) {
    if (event->type() == QEvent::PaletteChange && statusColor.isValid()) colorStatus(wordColor(statusColor));
    Card::changeEvent(event);
}

// ---- a tour ----

TourCard::TourCard() : TourCard(new QWidget) {}

TourCard::TourCard(QWidget *content)
    : DashboardCard(content),
      name(new TextLabel({}, {.role = TextRole::titleMedium, .weight = 700, .maxLines = 1})),
      artist(new TextLabel({}, {.role = TextRole::bodySmall, .maxLines = 1})),
      dates(new TextLabel({}, {.role = TextRole::bodySmall, .maxLines = 1})),
      artistRow(inRow({new IconLabel(AppIcon::artist, {.color = artistColor, .size = 14}), artist}, 1)),
      status(new Pill),
      shows(new Pill({}, {.icon = DashboardIcon::shows})),
      venues(new Pill({}, {.icon = DashboardIcon::venues})) {
    auto *column = new QVBoxLayout(content);
    column->setContentsMargins(Space::l, Space::l + stripHeight, Space::l, Space::l);
    column->setSpacing(Space::s);
    column->addWidget(
        inRow({name, new IconLabel(AppIcon::arrowForward, {.color = AppColors::subtleText, .size = 14})}, 0));
    column->addWidget(artistRow);
    column->addWidget(
        inRow({new IconLabel(AppIcon::calendar, {.color = AppColors::subtleText, .size = 14}), dates}, 1));
    column->addStretch();
    column->addWidget(inRow({status, new QWidget, shows, venues}, 1));
}

void TourCard::show(const DashboardTour &tour) {
    name->setText(tour.name);
    artist->setText(tour.artist);
    artistRow->setVisible(!tour.artist.isEmpty());
    dates->setText(tour.dates);
    status->setText(tour.status.word);
    setStatusColor(tour.status.argb);
    for (const auto &[badge, number, what] :
         {std::tuple(shows, tour.shows, "Show days"), std::tuple(venues, tour.venues, "Days with a venue")}) {
        badge->setText(QString::number(number));
        setPlainToolTip(badge, what);
        badge->setVisible(number > 0);
    }
    area->setAccessibleName(tour.name);
    update();
}

void TourCard::colorStatus(const QColor &word) {
    status->setLook({.color = word, .background = withOpacity(statusColor, 0.12)});
}

void TourCard::paintEvent(QPaintEvent *event) {
    DashboardCard::paintEvent(event);
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    QPainterPath shape;
    shape.addRoundedRect(rect(), look().radius, look().radius);
    painter.setClipRect(0, 0, width(), stripHeight);
    painter.fillPath(shape, statusColor);
}

// ---- a contract or an invoice ----

PaperCard::PaperCard() : PaperCard(new QWidget) {}

PaperCard::PaperCard(QWidget *content)
    : DashboardCard(content),
      title(new TextLabel({}, {.role = TextRole::titleMedium, .weight = 700, .maxLines = 1})),
      tour(new ContextLine),
      venue(new ContextLine),
      statusIcon(new IconLabel(AppIcon::info, {.size = 14})),
      status(new TextLabel) {
    auto *column = new QVBoxLayout(content);
    column->setContentsMargins(Space::l, Space::l, Space::l, Space::l);
    column->setSpacing(Space::s);
    column->addWidget(title);
    column->addWidget(tour);
    column->addWidget(venue);
    column->addStretch();
    column->addWidget(inRow({statusIcon, status}, 1));
}

void PaperCard::show(const DashboardPaper &paper) {
    title->setText(paper.title);
    tour->setText(paper.tour);
    venue->setText(paper.venue);
    statusIcon->setIcon(iconOfStatus(paper.status.word));
    status->setText(paper.status.word);
    setStatusColor(paper.status.argb);
    area->setAccessibleName(paper.title + ", " + paper.tour + ", " + paper.status.word);
}

void PaperCard::colorStatus(const QColor &word) {
    statusIcon->setColor(word);
    status->setLook({.role = TextRole::bodySmall, .color = word, .weight = 700, .maxLines = 1});
}
