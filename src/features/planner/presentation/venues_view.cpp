#include "features/planner/presentation/venues_view.h"

#include "core/theme/measures.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/venues/providers/venue_lookups_notifier.h"
#include "features/venues/providers/venue_summary_notifier.h"
#include "features/venues/widgets/edit_venue_details.h"
#include "features/venues/widgets/shortlist_section.h"
#include "features/venues/widgets/venue_actions.h"
#include "features/venues/widgets/venue_finder_section.h"
#include "features/venues/widgets/venues_map.h"

#include <QBoxLayout>

VenuesView::VenuesView(Scope &scope, QString tourId, std::function<void()> findVenues, QWidget *parent)
    : QWidget(parent), scope(scope), tourId(std::move(tourId)), findVenues(std::move(findVenues)) {}

void VenuesView::showEvent(QShowEvent *event) {
    QWidget::showEvent(event);
    if (layout()) return;
    auto *column = new QVBoxLayout(this);
    column->setSpacing(Space::l);
    finder = new VenueFinderSection(scope, tourId);
    results = makeResults();
    for (QWidget *section :
         {finder, results, static_cast<ExpandableSection *>(new ShortlistSection(scope, tourId, findVenues))}) {
        column->addWidget(section);
        section->show(); // the layout does it later, and who opened the view scrolls to one of them
    }
}

ExpandableSection *VenuesView::makeResults() {
    auto *map = new VenuesMap(scope, tourId);
    map->setMinimumHeight(500);
    auto *section = new ExpandableSection(
        {.title = "Search results", .child = map, .initiallyExpanded = true, .storageKey = "venue-results-" + tourId});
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

QWidget *VenuesView::openVenues() {
    const auto tour = scope.read(tourProvider(tourId)).value(); // the tables of its research may still be read
    const bool hasVenues = (tour && !(tour->savedVenues.isEmpty() && tour->discoveredVenues.isEmpty())) ||
                           !scope.read(venueSummaryProvider(tourId)).value().isEmpty();
    ExpandableSection *section = hasVenues ? results : finder;
    if (section) section->expand();
    return section;
}
