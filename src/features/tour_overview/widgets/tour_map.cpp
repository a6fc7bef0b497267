#include "features/tour_overview/widgets/tour_map.h"

#include "core/widgets/column.h"
#include "core/widgets/spinner.h"
#include "core/widgets/tab_order.h"
#include "core/widgets/text_label.h"
#include "features/settings/providers/fuel_settings_notifier.h"
#include "features/tour_overview/providers/tour_route_notifier.h"
#include "features/tour_overview/widgets/route_summary_card.h"
#include "features/tours/providers/tour_notifier.h"

namespace {

constexpr double nearEnough = 11; // for a tour in one town
constexpr int zoomButtons = 42, roomBeside = 640, labelsAbove = 24;

} // namespace

TourMap::TourMap(Scope &scope, const QString &tourId, QWidget *parent)
    : MapView(scope, parent),
      scope(scope),
      tourId(tourId),
      summary(new RouteSummaryCard(scope, tourId)),
      progress(makeProgress()) {
    addControl(summary, Qt::AlignLeft | Qt::AlignTop);
    continueTabOrder(this, summary); // it stands before the buttons
    addControl(progress, Qt::AlignHCenter | Qt::AlignBottom);
    connect(summary, &RouteSummaryCard::foldedChanged, this, &TourMap::leaveSummaryFree);
    connect(this, &MapView::pinClicked, this, [this](int pin) { Q_EMIT dayClicked(int(pins.days[pin])); });
    const auto follow = [this](const auto &) { show(); };
    scope.watch(tourProvider(tourId), this, follow);
    scope.watch(tourRouteProvider(tourId), this, follow);
    scope.watch(fuelSettingsProvider, this, follow);
}

QWidget *TourMap::makeProgress() {
    auto *panel = new Card({.background = QColor(17, 24, 39, 215), .border = {}, .radius = 20});
    auto *row = rowIn(panel, Space::m);
    row->setContentsMargins(Space::l, Space::s, Space::l, Space::s);
    row->addWidget(new Spinner(18, QColor(Qt::white)));
    row->addWidget(new TextLabel("Calculating route...", {.color = QColor(Qt::white), .weight = 600}));
    return panel;
}

void TourMap::show() {
    const Shared<Tour> tour = scope.read(tourProvider(tourId)).value();
    if (!tour) return;
    const ItineraryDays days = itineraryOf(*tour);
    const TourRoute route = scope.read(tourRouteProvider(tourId));
    pins = routePins(days, route.places);
    setPins(pins.pins);
    const bool isRoadToCome = route.isLoading && route.road.isEmpty();
    setLines(isRoadToCome ? QList<MapLine>() : QList{routeLine(route.road, route.places)});
    RouteSummary figures = summaryOf(days, route.distance, scope.read(fuelSettingsProvider));
    if (route.isLoading && route.distance == 0) figures.length = figures.fuel = "–";
    summary->setSummary(figures);
    progress->setVisible(route.isLoading);
    if (!wasMoved()) showAll(waypointsOf(route.places), nearEnough);
}

void TourMap::leaveSummaryFree() {
    const int margin = Space::l;
    summary->setWidest(width() - 3 * margin - zoomButtons);
    QMargins covered(0, labelsAbove, 0, 0);
    if (summary->isFolded())
        covered.setLeft(0);
    else if (width() >= roomBeside)
        covered.setLeft(summary->maximumWidth() + margin);
    else
        covered.setTop(summary->sizeHint().height() + margin);
    setCovered(covered);
}

void TourMap::resizeEvent(QResizeEvent *event) {
    leaveSummaryFree();
    MapView::resizeEvent(event);
}

#include "moc_tour_map.cpp"
