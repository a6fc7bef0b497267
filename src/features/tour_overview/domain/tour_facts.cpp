#include "features/tour_overview/domain/tour_facts.h"

#include "core/utils/formatters.h"
#include "features/tours/domain/itinerary_days.h"
#include "features/workspace/domain/tour_heading.h"

namespace {

template<class Offers> QStringList offeredOf(QStringList chosen, const Offers &isOffered) {
    chosen.removeIf([&isOffered](const QString &choice) { return !isOffered(choice); });
    return chosen;
}

} // namespace

TourFacts factsOf(const Tour &tour) {
    TourFacts facts;
    const auto plan = currentPlan(tour.tourPlans);
    if (!plan) return facts;
    for (const auto &day : plan->itinerary) {
        facts.shows += isShow(*day);
        facts.venues += !day->venueName.isEmpty();
        const QString country = day->locationName.section(", ", -1).trimmed();
        if (!country.isEmpty() && !facts.countries.contains(country)) facts.countries << country;
    }
    if (facts.shows == 0) facts.shows = facts.venues;
    return facts;
}

QStringList countsIn(const TourFacts &facts) {
    QStringList counts;
    if (facts.shows > 0) counts << counted(facts.shows, "show");
    if (facts.venues > 0) counts << counted(facts.venues, "venue");
    if (!facts.countries.isEmpty()) counts << counted(facts.countries.size(), "country", "countries");
    return counts;
}

QStringList countriesIn(const FactsOfTours &facts) {
    QSet<QString> found;
    for (const TourFacts &each : facts) found.unite({each.countries.begin(), each.countries.end()});
    QStringList countries(found.begin(), found.end());
    countries.sort();
    return countries;
}

TourRefs listedTours(const TourRefs &tours, const TourListChoices &choices, const QList<ArtistChoice> &artists,
                     const FactsOfTours &facts, QDate today) {
    const QStringList offered = choices.countries.isEmpty() ? QStringList() : countriesIn(facts);
    const QStringList countries =
        offeredOf(choices.countries, [&offered](const QString &country) { return offered.contains(country); });
    const QStringList keys = offeredOf(choices.artists, [&artists](const QString &key) {
        return std::ranges::find(artists, key, &ArtistChoice::key) != artists.end();
    });
    TourRefs listed = filteredTours(tours, {.search = choices.search, .artists = keys}, artists, today);
    listed.removeIf([&](const Shared<Tour> &tour) {
        if (choices.status != TourStatusFilter::All &&
            isCompleted(*tour, today) != (choices.status == TourStatusFilter::Completed))
            return true;
        const QStringList visited = facts.value(tour->id).countries;
        return !countries.isEmpty() &&
               std::ranges::none_of(countries, [&visited](const auto &country) { return visited.contains(country); });
    });
    return listed;
}
