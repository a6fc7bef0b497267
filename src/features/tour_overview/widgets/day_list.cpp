#include "features/tour_overview/widgets/day_list.h"

#include "core/theme/app_colors.h"
#include "core/theme/measures.h"
#include "core/theme/paint.h"
#include "core/widgets/column.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/lazy_rows.h"
#include "core/widgets/text_label.h"
#include "core/widgets/wrap_layout.h"
#include "features/itinerary/widgets/day_colors.h"
#include "features/settings/providers/date_format_provider.h"
#include "features/shared/widgets/app_tap_area.h"
#include "features/tour_overview/domain/day_details.h"
#include "features/tour_overview/widgets/activity_icon.h"

namespace {

constexpr int badgeSide = 48, usualHeight = 118;

class DayBadge : public QWidget {
public:
    DayBadge(bool isShowDay, qint64 dayNumber) : isShowDay(isShowDay), number(QString::number(dayNumber)) {
        setFixedSize(scaled(badgeSide), scaled(badgeSide));
    }

protected:
    void paintEvent(QPaintEvent *) override {
        const AppTheme &theme = AppTheme::current();
        const QColor color = isShowDay ? theme.selectedTab : AppColors::subtleText();
        QPainter painter(this);
        paintBox(painter, rect(),
                 {.fill = isShowDay ? withOpacity(theme.primary, 0.12) : AppColors::elevatedCardBackground(),
                  .border = isShowDay ? withOpacity(theme.primary, 0.5) : AppColors::divider(),
                  .radius = Radius::control});
        const double middle = height() * 0.4;
        paintText(painter, QRectF(0, height() * 0.12, width(), middle - height() * 0.12), "DAY",
                  {.size = 9, .weight = 700, .letterSpacing = 0.5, .color = color});
        paintText(painter, QRectF(0, middle, width(), height() * 0.48), number,
                  {.size = 17, .weight = 700, .color = isShowDay ? color : theme.text});
    }

private:
    const bool isShowDay;
    const QString number;
};

class DayGround : public QWidget { // every second one is tinted
public:
    explicit DayGround(bool isTinted) : isTinted(isTinted) {}

protected:
    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        if (isTinted) painter.fillRect(rect(), withOpacity(AppTheme::current().onSurface, 0.025));
        painter.fillRect(0, height() - 1, width(), 1, AppColors::divider());
    }

private:
    const bool isTinted;
};

QWidget *withIcon(AppIcon icon, const QString &text, const ThemeColor &color, TextLook look) {
    auto *widget = new QWidget;
    auto *row = rowIn(widget, 6);
    look.maxLines = 1;
    if (!look.color) look.color = color;
    row->addWidget(new IconLabel(icon, {.color = color, .size = 15}));
    row->addWidget(new TextLabel(text, look), 1);
    return widget;
}

QWidget *makeWay(const QStringList &stations) {
    const ThemeColor color = AppColors::subtleText;
    if (stations.size() == 1) return withIcon(AppIcon::place, stations.first(), color, {.size = 13});
    auto *way = new QWidget;
    auto *row = new WrapLayout(way, {6, 2});
    for (const QString &station : stations) {
        row->addWidget(new IconLabel(&station == &stations.first() ? AppIcon::place : AppIcon::arrowForward,
                                     {.color = color, .size = 15}));
        row->addWidget(new TextLabel(station, {.color = color, .size = 13}));
    }
    return way;
}

} // namespace

DayList::DayList(Scope &scope, QWidget *parent)
    : QWidget(parent),
      scope(scope),
      rows(new LazyRows([this](int position) { return makeRow(position); }, [](int) { return scaled(usualHeight); },
                        0)) {
    columnIn(this)->addWidget(rows);
}

void DayList::setDays(const ItineraryDays &now) {
    if (days == now) return;
    // A row is made anew for another day, another place and the other tint. The old days live until that is done: no
    // new one has the address of one of them.
    const ItineraryDays before = std::exchange(days, now);
    QList<qint64> keys;
    for (qsizetype i = 0; i < days.size(); ++i) keys << qint64(qHashMulti(0, days[i].get(), i));
    rows->setKeys(keys);
}

QWidget *DayList::makeRow(int position) {
    const ListedDay day = listedDay(*days[position], scope.read(dateFormatProvider));
    auto *ground = new DayGround(position % 2 == 1);
    auto *row = rowIn(ground, Space::l);
    row->setContentsMargins(Space::l, Space::m, Space::l, Space::m);
    auto *texts = columnIn(new QWidget, Space::xs);
    texts->addWidget(
        new TextLabel(day.date, {.role = TextRole::bodySmall, .color = AppColors::subtleText, .weight = 600}));
    if (day.venue.isEmpty())
        texts->addWidget(
            withIcon(AppIcon::moreHorizontal, day.absence, AppColors::subtleText, {.italic = day.absence == "TBA"}));
    else
        texts->addWidget(withIcon(AppIcon::stadium, day.venue, &AppTheme::text, {.weight = 700}));
    texts->addWidget(
        withIcon(iconOfActivity(day.activity), day.activity, colorsOf(*days[position]).ink, {.weight = 600}));
    if (!day.stations.isEmpty()) texts->addWidget(makeWay(day.stations));
    row->addWidget(new DayBadge(day.isShow, day.number), 0, Qt::AlignTop);
    row->addWidget(texts->parentWidget(), 1);
    row->addWidget(new IconLabel(AppIcon::chevronRight, {.color = AppColors::subtleText, .size = 20}));
    auto *area = new AppTapArea(ground);
    area->setAccessibleName(day.date + ", " + (day.venue.isEmpty() ? day.activity : day.venue));
    connect(area, &AppTapArea::clicked, this, [this, position] { Q_EMIT opened(position); });
    return area;
}

#include "moc_day_list.cpp"
