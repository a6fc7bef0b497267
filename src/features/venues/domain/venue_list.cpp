#include "features/venues/domain/venue_list.h"

#include "core/utils/venue_type_categories.h"
#include "features/tours/domain/venue_size.h"
#include "features/venues/domain/venue_facts.h"

namespace {

QString sortText(const std::optional<QString> &text) { return text.value_or(QString()).trimmed().toLower(); }

QStringList sortedTexts(const QSet<QString> &texts) {
    QStringList list(texts.begin(), texts.end());
    list.removeAll(QString());
    std::ranges::sort(list);
    return list;
}

// What is empty comes last in both directions.
bool textBefore(const QString &a, const QString &b, bool descending) {
    if (a.isEmpty() || b.isEmpty()) return !a.isEmpty() && b.isEmpty();
    return descending ? b < a : a < b;
}

} // namespace

VenueList::VenueList(const QList<Shared<Venue>> &venues, const QList<Shared<Venue>> &saved) {
    QSet<QString> savedKeys;
    for (const auto &venue : saved) savedKeys << venue->key();
    entries.reserve(size_t(venues.size()));
    for (const auto &venue : venues)
        entries.push_back({.venue = venue,
                           .name = venue->venueName.toLower(),
                           .location = venue->location.toLower(),
                           .city = cityOf(venue->location).toLower(),
                           .capacity = capacityIn(venue->capacity).value_or(0),
                           .isSaved = savedKeys.contains(venue->key())});
}

const VenueList::Order &VenueList::inOrder(VenueSortBy order) const {
    if (lastOrder == order) return sorted;
    sorted.clear();
    for (const Entry &entry : entries) sorted.push_back(&entry);
    const auto sort = [this](auto less) {
        std::sort(sorted.begin(), sorted.end(), [&less](const Entry *a, const Entry *b) {
            return less(*a, *b) || (!less(*b, *a) && a < b); // equal ones stay as they were found
        });
    };
    const auto sortByText = [&sort](std::optional<QString> Venue::*text, bool descending) {
        sort([text, descending](const Entry &a, const Entry &b) {
            return textBefore(sortText((*a.venue).*text), sortText((*b.venue).*text), descending);
        });
    };
    using Sort = VenueSortBy;
    const auto score = [](const Entry &entry) { return entry.venue->relativeScore.value_or(0); };
    switch (order) {
    case Sort::NameZA:
        sort([](const Entry &a, const Entry &b) { return b.name < a.name; });
        break;
    case Sort::CityAZ:
        sort([](const Entry &a, const Entry &b) { return a.city < b.city; });
        break;
    case Sort::CityZA:
        sort([](const Entry &a, const Entry &b) { return b.city < a.city; });
        break;
    case Sort::CapacityHighLow:
        sort([](const Entry &a, const Entry &b) { return b.capacity < a.capacity; });
        break;
    case Sort::CapacityLowHigh:
        sort([](const Entry &a, const Entry &b) { return a.capacity < b.capacity; });
        break;
    case Sort::ScoreBestToWorst:
        sort([&](const Entry &a, const Entry &b) { return score(b) < score(a); });
        break;
    case Sort::ScoreWorstToBest:
        sort([&](const Entry &a, const Entry &b) { return score(a) < score(b); });
        break;
    case Sort::TierAZ:
        sortByText(&Venue::venueTier, false);
        break;
    case Sort::TierZA:
        sortByText(&Venue::venueTier, true);
        break;
    case Sort::TypeAZ:
        sortByText(&Venue::venueType, false);
        break;
    case Sort::TypeZA:
        sortByText(&Venue::venueType, true);
        break;
    default:
        sort([](const Entry &a, const Entry &b) { return a.name < b.name; });
        break;
    }
    lastOrder = order;
    return sorted;
}

QList<Shared<Venue>> VenueList::shown(const VenueFilters &filters) const {
    const QString term = filters.mainListSearchTerm.toLower();
    const CountryTest countries(filters.mainListSelectedCountries);
    const VenueSortBy order = filters.mainListSortBy;
    const auto isAnyOf = [](const QStringList &chosen, const QStringList &values) {
        return chosen.isEmpty() ||
               std::ranges::any_of(values, [&chosen](const QString &value) { return chosen.contains(value); });
    };
    const auto passes = [&](const Entry &entry) {
        const Venue &venue = *entry.venue;
        return (term.isEmpty() || entry.name.contains(term) || entry.location.contains(term)) &&
               isAnyOf(filters.mainListSelectedArtists, venue.artists) && countries.holds(venue.location) &&
               isAnyOf(filters.mainListSelectedCities, {cityOf(venue.location)}) &&
               isOfSize(venue, filters.mainListSelectedSizeRanges) &&
               isOfType(venue, filters.mainListSelectedVenueTypes, filters.mainListIncludeUnknownVenueTypes) &&
               (order != VenueSortBy::AddedToTour || entry.isSaved) &&
               (order != VenueSortBy::NotAddedToTour || !entry.isSaved);
    };
    QList<Shared<Venue>> venues;
    for (const Entry *entry : inOrder(order))
        if (passes(*entry)) venues << entry->venue;
    return venues;
}

VenueFilterOptions VenueList::options(const QStringList &selectedCountries) const {
    QSet<QString> artists, countries, cities, types;
    for (const Entry &entry : entries) {
        const Venue &venue = *entry.venue;
        const QString country = countryPartOf(venue.location);
        for (const QString &artist : venue.artists) artists << artist;
        countries << country;
        if (selectedCountries.isEmpty() || selectedCountries.contains(country)) cities << cityOf(venue.location);
        if (isKnown(venue.venueType)) types << getStandardizedVenueType(*venue.venueType);
    }
    for (const char *marker : {"City Search", "Festival Match", "Discovered"}) artists.remove(marker);
    VenueFilterOptions options{.artists = sortedTexts(artists),
                               .countries = sortedTexts(countries),
                               .cities = sortedTexts(cities),
                               .sizeRanges = {unknownCapacity},
                               .venueTypes = sortedTexts(types)};
    for (const VenueSize &size : venueSizes) options.sizeRanges << size.label;
    return options;
}
