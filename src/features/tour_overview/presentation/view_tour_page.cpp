#include "features/tour_overview/presentation/view_tour_page.h"

#include "core/theme/paint.h"
#include "core/utils/text_direction.h"
#include "core/widgets/button.h"
#include "core/widgets/card.h"
#include "core/widgets/column.h"
#include "core/widgets/divider.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/page_width.h"
#include "core/widgets/pill.h"
#include "core/widgets/scroll_view.h"
#include "core/widgets/spinner.h"
#include "core/widgets/text_label.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/settings/providers/date_format_provider.h"
#include "features/tour_overview/widgets/day_details_view.h"
#include "features/tour_overview/widgets/day_list.h"
#include "features/tour_overview/widgets/panel_handle.h"
#include "features/tour_overview/widgets/plan_actions.h"
#include "features/tour_overview/widgets/tour_map.h"
#include "features/tours/presentation/tour_controls.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/tours/providers/tour_rights_provider.h"
#include "features/venues/widgets/venue_import_dialogs.h"

#include <QPainterPath>

namespace {

constexpr double partOfMap = 0.7, partOfItinerary = 0.5; // of the window's height

// Lies over a panel whose content fills it up to the corners, and rounds them.
class RoundFrame : public QWidget {
public:
    explicit RoundFrame(QWidget *panel) : QWidget(panel) {
        setAttribute(Qt::WA_TransparentForMouseEvents);
        panel->installEventFilter(this);
    }

protected:
    bool eventFilter(QObject *panel, QEvent *event) override {
        if (event->type() == QEvent::Resize) resize(static_cast<QWidget *>(panel)->size());
        return false;
    }
    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        painter.setRenderHint(QPainter::Antialiasing);
        QPainterPath corners, box;
        corners.addRect(rect());
        box.addRoundedRect(rect(), Radius::card, Radius::card);
        painter.fillPath(corners - box, AppTheme::current().surface);
        paintBox(painter, rect(), {.border = AppColors::divider(), .radius = Radius::card});
    }
};

Shared<Tour> plannedTour(const AsyncValue<Shared<Tour>> &tour) {
    return tour.value() && currentPlan(tour.value()->tourPlans) ? tour.value() : nullptr;
}

QString subtitleOf(const Tour &tour, const DateFormat &format) {
    return inLine(tour.artist) + " • " + (tour.startDate ? format(*tour.startDate) : "TBD");
}

QWidget *makeBar(Scope &scope, const QString &tourId) {
    auto *bar = new QWidget;
    auto *row = new QHBoxLayout(bar);
    auto *texts = columnIn(new QWidget, 2);
    auto *name = new TextLabel({}, {.role = TextRole::titleMedium, .weight = 700, .maxLines = 1});
    auto *about = new TextLabel({}, {.color = AppColors::subtleText, .size = 12, .maxLines = 1});
    auto *actions = new PlanActions(scope, tourId);
    texts->addWidget(name);
    texts->addWidget(about);
    row->addWidget(texts->parentWidget(), 1);
    row->addWidget(actions);
    const auto show = [=, &scope] {
        const Shared<Tour> tour = plannedTour(scope.read(tourProvider(tourId)));
        name->setText(tour ? tour->name : "Tour Overview");
        about->setText(tour ? subtitleOf(*tour, scope.read(dateFormatProvider)) : QString());
        about->setVisible(tour != nullptr);
        actions->setVisible(tour && scope.read(tourRightsProvider(tourId)).views.seesItinerary);
    };
    scope.watch(tourProvider(tourId), bar, [show](const auto &) { show(); });
    scope.watch(tourRightsProvider(tourId), bar, [show](const auto &) { show(); });
    return bar;
}

} // namespace

WindowPage viewTourPage() {
    return {.title = {},
            .make = [](const WindowPageRequest &request) -> QWidget * {
                return forThoseWhoSeeItinerary(request.scope, request.tourId,
                                               new ViewTourPage(request.scope, request.tourId));
            },
            .makeBar = [](const WindowPageRequest &request) { return makeBar(request.scope, request.tourId); }};
}

ViewTourPage::ViewTourPage(Scope &scope, const QString &tourId) : scope(scope), tourId(tourId) {
    auto *page = new QWidget;
    auto *column = columnIn(page, Space::s);
    column->addWidget(map = makeMap());
    column->addWidget(new PanelHandle(scope, viewTourMapHeightProvider, map, "Height of the map"), 0, Qt::AlignHCenter);
    column->addWidget(makeExport(), 0, Qt::AlignHCenter);
    column->addSpacing(Space::s);
    column->addWidget(itinerary = makeItinerary());
    column->addWidget(new PanelHandle(scope, viewTourItineraryHeightProvider, itinerary, "Height of the itinerary"), 0,
                      Qt::AlignHCenter);
    column->addSpacing(40);
    auto *whole = new QWidget;
    whole->setLayout(inPageWidth(page));
    auto *view = new ScrollView(whole);
    view->keepBarBeside();
    QWidget *notice = makeNotice();
    auto *places = columnIn(this);
    places->addWidget(view);
    places->addWidget(notice);
    for (const PanelHeight *height : {&viewTourMapHeightProvider, &viewTourItineraryHeightProvider})
        scope.watch(*height, this, [this](const auto &) { fitPanels(); });
    scope.watch(tourProvider(tourId), this, [this, view, notice](const AsyncValue<Shared<Tour>> &tour) {
        view->setVisible(plannedTour(tour) != nullptr);
        notice->setVisible(!plannedTour(tour));
        show();
    });
}

void ViewTourPage::resizeEvent(QResizeEvent *event) {
    QWidget::resizeEvent(event);
    fitPanels();
}

// A height that the user has chosen stays. Others follow the window, so that there is always some of the page beside the
// map, which takes the wheel for itself.
void ViewTourPage::fitPanels() {
    const auto fit = [this](QWidget *panel, const PanelHeight &chosen, double part) {
        const double usual = std::max(PanelHandle::leastHeight, part * window()->height());
        panel->setFixedHeight(int(scope.read(chosen).value_or(usual)));
    };
    fit(map, viewTourMapHeightProvider, partOfMap);
    fit(itinerary, viewTourItineraryHeightProvider, partOfItinerary);
}

QWidget *ViewTourPage::makeMap() {
    auto *map = new TourMap(scope, tourId);
    new RoundFrame(map);
    connect(map, &TourMap::dayClicked, this, &ViewTourPage::openDay);
    return map;
}

QWidget *ViewTourPage::makeExport() {
    auto *button = new Button("Export to Google Maps",
                              {.kind = ButtonKind::filled, .icon = AppIcon::map, .minimumHeight = ButtonHeight::bar});
    connect(button, &Button::clicked, this, [this, button] { (void)exportRoute(button); });
    return button;
}

Task<> ViewTourPage::exportRoute(Button *button) {
    const QString name = button->text();
    button->setText("Exporting...");
    co_await button->busyWhile(exportTourToKml(this, scope, tourId));
    button->setText(name);
}

QWidget *ViewTourPage::makeItinerary() {
    auto *panel = new Card;
    auto *column = columnIn(panel);
    column->setContentsMargins(1, 1, 1, 1);
    auto *head = new QWidget;
    auto *texts = columnIn(head, Space::xs);
    texts->setContentsMargins(Space::l, Space::l, Space::l, Space::m);
    auto *row = new QHBoxLayout;
    row->setSpacing(Space::s);
    count = new Pill;
    row->addWidget(new IconLabel(AppIcon::calendarRange, {.color = &AppTheme::selectedTab, .size = 20}));
    row->addWidget(new TextLabel("Tour Itinerary", {.role = TextRole::titleMedium, .weight = 700, .maxLines = 1}), 1);
    row->addWidget(count);
    texts->addLayout(row);
    texts->addWidget(
        new TextLabel("This is a final overview. To edit dates or details, use the Plan tab on the main dashboard.",
                      {.role = TextRole::bodySmall, .color = AppColors::subtleText, .italic = true}));
    days = new DayList(scope);
    column->addWidget(head);
    column->addWidget(new Divider);
    column->addWidget(new ScrollView(days), 1);
    connect(days, &DayList::opened, this, &ViewTourPage::openDay);
    new RoundFrame(panel);
    return panel;
}

// In place of the tour: that it is on its way, or why there is nothing to show.
QWidget *ViewTourPage::makeNotice() {
    auto *notice = new QWidget;
    auto *column = columnIn(notice, Space::m);
    auto *progress = new Spinner(36);
    auto *icon = new IconLabel(AppIcon::map, {.color = &AppTheme::hint, .size = 56});
    auto *title = new TextLabel({}, {.role = TextRole::titleMedium, .weight = 700, .alignment = Qt::AlignCenter});
    auto *advice = new TextLabel({}, {.color = AppColors::subtleText, .alignment = Qt::AlignCenter});
    column->addStretch();
    column->addWidget(progress, 0, Qt::AlignHCenter);
    column->addWidget(icon, 0, Qt::AlignHCenter);
    column->addWidget(title);
    column->addWidget(advice);
    column->addStretch();
    scope.watch(tourProvider(tourId), notice, [progress, icon, title, advice](const AsyncValue<Shared<Tour>> &tour) {
        const bool isLoading = !tour.hasValue() && !tour.hasError();
        progress->setVisible(isLoading);
        for (QWidget *each : QWidgetList{icon, title, advice}) each->setVisible(!isLoading);
        title->setText(tour.hasValue() ? "No itinerary generated yet." : "This tour can't be shown yet.");
        advice->setText(tour.hasValue() ? "Go to the Plan tab to generate a route." : tour.error);
    });
    return notice;
}

void ViewTourPage::show() {
    const Shared<Tour> tour = scope.read(tourProvider(tourId)).value();
    if (!tour) return;
    const ItineraryDays now = itineraryOf(*tour);
    days->setDays(now);
    count->setText(QString::number(now.size()) + " items");
}

void ViewTourPage::openDay(int position) {
    const Shared<Tour> tour = scope.read(tourProvider(tourId)).value();
    if (tour) (void)showDayDetails(this, detailsOf(*tour, position, scope.read(dateFormatProvider)));
}
