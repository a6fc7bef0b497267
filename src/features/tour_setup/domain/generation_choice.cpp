#include "features/tour_setup/domain/generation_choice.h"

#include "core/values/stable_sort.h"
#include "features/tour_setup/domain/wizard_places.h"
#include "features/tours/domain/country_aliases.h"
#include "features/tours/domain/venue_size.h"

namespace {

constexpr int smallRoom = 1000; // people

VenueRefs bestFirst(VenueRefs venues) {
    stableSort(venues, [](const Shared<Venue> &a, const Shared<Venue> &b) {
        return a->relativeScore.value_or(0) > b->relativeScore.value_or(0);
    });
    return venues;
}

bool isOfGoodTier(const Venue &venue) {
    static const QStringList tiers{"elite", "safe", "premium", "standard", "borderline"};
    return tiers.contains(venue.venueTier.value_or(QString()).toLower());
}

} // namespace

QList<VenueSearch> venueSearches(const WizardTourData &data, const QStringList &cities) {
    QList<VenueSearch> searches;
    const ChosenPlaces places(data.locations);
    for (const QString &city : cities) { // one that was picked stays when its country is taken back
        const bool isElsewhere = data.cities.contains(city) && city.contains(',') && !places.hold(city);
        searches << VenueSearch{city, isElsewhere ? QStringList() : countriesOf(data.locations)};
    }
    if (!cities.isEmpty()) return searches;
    for (const LocationFilter &location : data.locations)
        searches << VenueSearch{location.region.value_or(location.country), {location.country}};
    return searches;
}

QStringList withCities(QStringList picked, const QStringList &found) {
    for (const QString &city : found) {
        const QStringList parts = placeParts(city);
        const auto isCity = [&parts](const QString &known) { return isSamePlace(placeParts(known), parts); };
        if (!parts.isEmpty() && std::ranges::none_of(picked, isCity)) picked << city;
    }
    return picked;
}

QStringList citiesAtEnds(const WizardTourData &data) {
    QStringList cities;
    if (data.defineStartCity) cities << data.startCity;
    if (data.defineEndCity) cities << data.endCity;
    cities.removeAll(QString());
    cities.removeDuplicates();
    return cities;
}

QStringList tourMarkets(const WizardTourData &data) {
    QStringList markets;
    for (const LocationFilter &location : data.locations) markets << location.displayName();
    markets.removeDuplicates();
    return markets;
}

bool beginsWithOldestShows(const WizardTourData &data) {
    return std::ranges::any_of(data.venueSizes, [](const QString &label) {
        const auto size = VenueSize::fromLabel(label);
        return size && size->maxCapacity <= smallRoom;
    });
}

VenueRefs uniqueVenues(const VenueRefs &venues) {
    VenueRefs unique;
    QSet<QString> known;
    for (const auto &venue : venues) {
        const QString key = venue->key();
        if (known.contains(key)) continue;
        known << key;
        unique << venue;
    }
    return unique;
}

VenueRefs bestVenuesPerPlace(const VenueRefs &venues, int most) {
    QStringList places;
    QHash<QString, VenueRefs> byPlace;
    for (const auto &venue : venues) {
        VenueRefs &there = byPlace[venue->location];
        if (there.isEmpty()) places << venue->location;
        there << venue;
    }
    VenueRefs best;
    for (const QString &place : std::as_const(places)) best << bestFirst(byPlace.value(place)).mid(0, most);
    return best;
}

VenueRefs editedVenues(VenueRefs venues, const VenueEdit &edit) {
    for (auto &venue : venues)
        if (Venue edited = edit(*venue); edited != *venue) venue = shared(std::move(edited));
    return venues;
}

VenueRefs withoutTaken(VenueRefs venues, const QSet<QString> &taken) {
    const auto isTaken = [&taken](const Shared<Venue> &venue) { return taken.contains(venue->key()); };
    QList<QStringList> others;
    for (const auto &venue : std::as_const(venues))
        if (!isTaken(venue)) others << placeParts(venue->location);
    venues.removeIf([&](const Shared<Venue> &venue) {
        const auto isThere = [town = placeParts(venue->location)](const auto &other) {
            return isSamePlace(town, other);
        };
        return isTaken(venue) && std::ranges::any_of(others, isThere);
    });
    return venues;
}

VenueRefs venuesToBook(const VenueRefs &venues, qsizetype count) {
    VenueRefs good, others;
    for (const auto &venue : bestFirst(venues)) (isOfGoodTier(*venue) ? good : others) << venue;
    return (good + others).mid(0, count);
}

int venuesNeeded(const Tour &tour) {
    constexpr int atLeast = 15; // not all of them answer
    return std::max(atLeast, int(tourDates(tour).size()));
}

Tour withVenuesBooked(Tour tour, const VenueRefs &venues) {
    const auto wanted = keysOf(venues);
    VenueRefs latest = venues;
    VenueRefs discovered = tour.discoveredVenues;
    discovered.removeIf([&wanted](const Shared<Venue> &venue) { return !wanted.contains(venue->key()); });
    putAll(latest, discovered);
    latest.removeIf([&tour](const Shared<Venue> &venue) { return savedHall(tour, *venue) != nullptr; });
    return withSavedVenues(std::move(tour), latest);
}

VenueRefs venuesForRoute(const Tour &tour) {
    VenueRefs venues = tour.savedVenues;
    venues.removeIf([](const Shared<Venue> &venue) { return !hasUsableEmail(*venue); });
    return bestFirst(venues);
}

RouteOptions generatedRoute(const WizardTourData &data, const Tour &tour) {
    const QString once = "IMPORTANT: Never repeat a venue in the itinerary. Each venue must be played at most once.";
    const bool hasChosenDates = !tour.selectedDates.isEmpty(); // which say when there is a show
    return {.includeTips = false,
            .restDays = hasChosenDates ? 0 : data.restDays,
            .consecutiveNights = hasChosenDates ? 99 : data.consecutiveNights,
            .venueInstructions = data.venueInstructions.isEmpty() ? once : data.venueInstructions + "\n\n" + once};
}
