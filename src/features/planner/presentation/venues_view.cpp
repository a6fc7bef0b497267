#include "features/planner/presentation/venues_view.h"

#include "core/theme/measures.h"
#include "features/venues/providers/venue_lookups_notifier.h"
#include "features/venues/providers/venue_summary_notifier.h"
#include "features/venues/widgets/edit_venue_details.h"
#include "features/venues/widgets/venue_actions.h"
#include "features/venues/widgets/venue_finder_section.h"
#include "features/venues/widgets/venues_map.h"

#include <QBoxLayout>

VenuesView::VenuesView(Scope &scope, QString tourId, QWidget *parent)
    : QWidget(parent), scope(scope), tourId(std::move(tourId)) {}

void VenuesView::showEvent(QShowEvent *event) {
    QWidget::showEvent(event);
    if (found) return;
    auto *column = new QVBoxLayout(this);
    column->setSpacing(Space::l);
    column->addWidget(new VenueFinderSection(scope, tourId, &finder));
    column->addWidget(found = makeResults());
}

QWidget *VenuesView::makeResults() {
    auto *map = new VenuesMap(scope, tourId);
    map->setMinimumHeight(500);
    auto *section = new ExpandableSection({.title = "Search results",
                                           .child = map,
                                           .initiallyExpanded = true,
                                           .storageKey = "venue-results-" + tourId,
                                           .controller = &results});
    connect(map, &VenuesMap::addClicked, this,
            [this](const Shared<Venue> &venue) { (void)saveVenue(scope, this, tourId, venue); });
    connect(map, &VenuesMap::getCapacityClicked, this,
            [this](const Shared<Venue> &venue) { (void)lookUpCapacity(scope, this, tourId, venue); });
    connect(map, &VenuesMap::editClicked, this,
            [this](const Shared<Venue> &venue) { (void)editVenueDetails(scope, this, tourId, venue); });
    scope.watch(venueSummaryProvider(tourId), map, [map, section](const AsyncValue<QList<Shared<Venue>>> &venues) {
        map->setVenues(venues.value());
        section->setSubtitle(QString("%1 venues found.").arg(venues.value().size()));
    });
    scope.watch(venueLookupsProvider(tourId), map, [map](const VenueLookups &now) {
        map->setFetchingCapacities({now.loadingCapacityKeys.begin(), now.loadingCapacityKeys.end()});
    });
    return section;
}

QWidget *VenuesView::openFound() {
    const bool hasVenues = !scope.read(venueSummaryProvider(tourId)).value().isEmpty();
    (hasVenues ? results : finder).expand();
    return found;
}
