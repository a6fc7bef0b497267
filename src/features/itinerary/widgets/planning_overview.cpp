#include "features/itinerary/widgets/planning_overview.h"

#include "core/widgets/button.h"
#include "core/widgets/cross_fade.h"
#include "core/widgets/divider.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"
#include "features/itinerary/widgets/day_colors.h"

#include <QBoxLayout>
#include <QMouseEvent>

namespace {

constexpr int wideCard = 680;
constexpr double slowestSwipe = 300, shortestSwipe = 24; // pixels in a second, and in all

} // namespace

PlanningOverview::PlanningOverview(Actions actions, QWidget *parent)
    : QWidget(parent), actions(std::move(actions)), card(makeCard()), empty(makeInvitation()) {
    auto *column = new QVBoxLayout(this);
    column->addWidget(card, 0, Qt::AlignTop); // no higher than its texts, whatever room there is
    column->addWidget(empty, 0, Qt::AlignTop);
    connect(review, &Button::clicked, this, this->actions.reviewItinerary);
    connect(findVenues, &Button::clicked, this, this->actions.findVenues);
    connect(previous, &Button::clicked, this, [this] { leaf(-1); });
    connect(next, &Button::clicked, this, [this] { leaf(1); });
}

Card *PlanningOverview::makeCard() {
    label = new TextLabel({}, {.role = TextRole::bodySmall, .color = AppColors::subtleText});
    title = new TextLabel({}, {.role = TextRole::titleLarge, .weight = 700});
    subtitle = new TextLabel({}, {.color = AppColors::subtleText});
    status = new TextLabel({}, {.role = TextRole::bodySmall, .weight = 600});
    confirmations = new TextLabel({}, {.role = TextRole::bodySmall, .color = AppColors::subtleText});
    statusIcon = new IconLabel(AppIcon::checkCircle, {.size = 18});
    review = new Button("Review itinerary", {.kind = ButtonKind::text, .icon = AppIcon::route});
    previous = new IconButton(AppIcon::chevronLeft, "Previous activity", {.padding = QSize(4, 4), .iconSize = 24});
    next = new IconButton(AppIcon::chevronRight, "Next activity", {.padding = QSize(4, 4), .iconSize = 24});

    statusRow = new QWidget;
    auto *parts = new QHBoxLayout(statusRow);
    parts->setContentsMargins(0, Space::xs, 0, 0);
    parts->setSpacing(6);
    parts->addWidget(statusIcon);
    parts->addWidget(status, 1);

    entry = new QWidget;
    entry->setMinimumHeight(90);
    entry->installEventFilter(this);
    auto *texts = new QVBoxLayout(entry);
    texts->setSpacing(Space::xs);
    texts->addWidget(title);
    texts->addWidget(subtitle);
    texts->addWidget(statusRow);
    texts->addStretch();

    auto *aside = new QWidget(this); // where they wait until they are arranged
    aside->hide();
    for (QWidget *part : QWidgetList{label, entry, review, previous, next, confirmations}) part->setParent(aside);
    return new Card({.radius = Radius::large});
}

Card *PlanningOverview::makeInvitation() {
    auto *panel = new Card;
    auto *column = new QVBoxLayout(panel);
    column->setContentsMargins(Space::xl, 48, Space::xl, 48);
    column->setSpacing(Space::s);
    invitation = new TextLabel({}, {.color = &AppTheme::hint, .size = 13, .alignment = Qt::AlignCenter});
    findVenues = new Button({}, {.kind = ButtonKind::filled,
                                 .icon = AppIcon::search,
                                 .padding = QSize(Space::xl, Space::m),
                                 .radius = 100,
                                 .weight = 600,
                                 .iconSize = 18});
    column->addStretch();
    column->addWidget(new IconLabel(AppIcon::event, {.color = &AppTheme::hint, .size = 48}), 0, Qt::AlignHCenter);
    column->addSpacing(Space::s);
    column->addWidget(new TextLabel("Plan your first show",
                                    {.role = TextRole::titleMedium, .weight = 700, .alignment = Qt::AlignCenter}));
    column->addWidget(invitation);
    column->addSpacing(Space::l);
    column->addWidget(findVenues, 0, Qt::AlignHCenter);
    column->addStretch();
    return panel;
}

// The same parts side by side, or one below the other.
void PlanningOverview::arrange(bool wide) {
    isWide = wide;
    delete card->layout();
    for (auto *line : card->findChildren<Divider *>(Qt::FindDirectChildrenOnly)) delete line;
    auto *arrows = new QHBoxLayout;
    arrows->setSpacing(0);
    arrows->addWidget(previous);
    arrows->addWidget(next);
    if (wide) {
        auto *row = new QHBoxLayout(card);
        row->setSpacing(Space::xl);
        auto *left = new QVBoxLayout, *right = new QVBoxLayout;
        left->setSpacing(Space::s);
        left->addWidget(label);
        left->addWidget(entry, 1);
        auto *buttons = new QHBoxLayout;
        buttons->setSpacing(Space::l);
        buttons->addStretch();
        buttons->addWidget(review);
        buttons->addLayout(arrows);
        right->setSpacing(Space::m);
        right->addLayout(buttons);
        right->addWidget(confirmations);
        right->addStretch();
        row->addLayout(left, 3);
        row->addLayout(right, 2);
    } else {
        auto *column = new QVBoxLayout(card);
        auto *top = new QHBoxLayout;
        top->addWidget(label, 1);
        top->addLayout(arrows);
        column->setSpacing(Space::s);
        column->addLayout(top);
        column->addWidget(entry);
        column->addWidget(new Divider);
        column->addSpacing(Space::s);
        column->addWidget(review, 0, Qt::AlignLeft);
        column->addWidget(confirmations);
    }
    card->layout()->setContentsMargins(20, 20, 20, 20);
    TextLook look = confirmations->look();
    look.alignment = wide ? Qt::AlignRight | Qt::AlignVCenter : Qt::AlignLeft | Qt::AlignVCenter;
    confirmations->setLook(look);
    ButtonLook plain = review->look();
    plain.padding = wide ? std::nullopt : std::optional(QSize(0, Space::xs)); // else it begins where the texts do
    review->setLook(plain);
}

void PlanningOverview::setData(const PlanningOverviewData &now, const DateFormat &dates, bool hasVenues) {
    if (data != now) activeIndex = now.nextShow(); // else the user goes on where he is
    data = now;
    format = dates;
    if (!isWide) arrange(width() >= wideCard * textScale());
    card->setVisible(data->hasShows);
    empty->setVisible(!data->hasShows);
    invitation->setText(hasVenues ? "Save some venues from your list to build your tour itinerary."
                                  : "Find and save venues, then build your tour itinerary.");
    findVenues->setText(hasVenues ? "Save venues from the list" : "Find venues");
    showEntry();
}

void PlanningOverview::setMayFindVenues(bool may) { findVenues->setVisible(may); }

void PlanningOverview::showEntry() {
    const auto &entries = data->groupedActivities;
    const OverviewTexts texts = overviewTexts(activeIndex < entries.size() ? &entries[activeIndex] : nullptr, format);
    label->setText(texts.label);
    title->setText(texts.title);
    subtitle->setText(texts.subtitle);
    statusRow->setVisible(texts.isConfirmed.has_value());
    const bool isConfirmed = texts.isConfirmed.value_or(false);
    status->setText(isConfirmed ? "Confirmed" : "Awaiting confirmation");
    statusIcon->setIcon(isConfirmed ? AppIcon::checkCircle : AppIcon::pending);
    statusIcon->setColor(isConfirmed ? StateColor::sure : StateColor::pending);
    for (Button *arrow : {previous, next}) arrow->setVisible(entries.size() > 1);
    previous->setEnabled(activeIndex > 0);
    next->setEnabled(activeIndex + 1 < entries.size());
    const QString needed = confirmationsNeeded(data->unconfirmedUpcomingShows);
    confirmations->setText(needed);
    confirmations->setVisible(!needed.isEmpty());
}

void PlanningOverview::leaf(int entries) {
    const int index = std::clamp(activeIndex + entries, 0, std::max(0, int(data->groupedActivities.size()) - 1));
    if (index == activeIndex) return;
    activeIndex = index;
    crossFade(entry);
    showEntry();
}

void PlanningOverview::resizeEvent(QResizeEvent *event) {
    QWidget::resizeEvent(event);
    const bool wide = width() >= wideCard * textScale();
    if (data && isWide != wide) arrange(wide);
}

void PlanningOverview::showEvent(QShowEvent *event) {
    QWidget::showEvent(event);
    window()->installEventFilter(this);
    fillWindow();
}

void PlanningOverview::fillWindow() { empty->setMinimumHeight(std::max(260, window()->height() - 280)); }

// A swipe over the entry leafs like the arrows.
bool PlanningOverview::eventFilter(QObject *object, QEvent *event) {
    if (object == window() && event->type() == QEvent::Resize) fillWindow();
    if (object != entry) return QWidget::eventFilter(object, event);
    if (event->type() != QEvent::MouseButtonPress && event->type() != QEvent::MouseButtonRelease)
        return QWidget::eventFilter(object, event);
    const auto *mouse = static_cast<QMouseEvent *>(event);
    if (event->type() == QEvent::MouseButtonPress) {
        swipe = {mouse->position().x(), mouse->timestamp()};
        return true;
    }
    const double way = mouse->position().x() - swipe.x, seconds = double(mouse->timestamp() - swipe.startedAt) / 1000;
    if (std::abs(way) > shortestSwipe && std::abs(way) > slowestSwipe * seconds) leaf(way < 0 ? 1 : -1);
    return true;
}

#include "moc_planning_overview.cpp"
