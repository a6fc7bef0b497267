#include "features/venues/domain/venue_list.h"

#include "core/utils/search_text.h"
#include "core/utils/venue_type_categories.h"
#include "features/tours/domain/venue_changes.h"
#include "features/tours/domain/venue_size.h"
#include "features/venues/domain/venue_facts.h"

#include <QStringMatcher>

namespace {

QStringList sortedTexts(const QSet<QString> &texts) {
    QStringList list(texts.begin(), texts.end());
    list.removeAll(QString());
    std::ranges::sort(list);
    return list;
}

// Most texts differ in their first letters, which are compared at once.
quint64 headOf(const QString &text) {
    quint64 head = 0;
    for (qsizetype i = 0; i < 4; ++i) head = head << 16 | (i < text.size() ? text[i].unicode() : 0);
    return head;
}
int compareBehindHead(const QString &a, const QString &b) { return a.compare(b); }

template<class Number> Number headOf(Number number) { return number; }
template<class Number> int compareBehindHead(Number, Number) { return 0; }

} // namespace

VenueList::Entry::Entry(const Shared<Venue> &known)
    : venue(known),
      key(known->key()),
      name((known->venueName + '\n' + known->location).toLower()),
      searched(searchText(name)),
      lacksCapacity(::lacksCapacity(*known)),
      lacksPlace(::lacksPlace(*known)),
      capacity(lacksCapacity ? -1 : capacityIn(known->capacity).value_or(-1)) {}

VenueList::VenueList(const QList<Shared<Venue>> &venues, const QList<Shared<Venue>> &saved) { update(venues, saved); }

void VenueList::update(const QList<Shared<Venue>> &venues, const QList<Shared<Venue>> &saved) {
    const QSet<QString> savedKeys = keysOf(saved);
    const std::vector<Entry> before = std::exchange(entries, {});
    QHash<const Venue *, const Entry *> known;
    known.reserve(qsizetype(before.size()));
    for (const Entry &entry : before) known.insert(entry.venue.get(), &entry);
    entries.reserve(size_t(venues.size()));
    for (const auto &venue : venues) {
        const Entry *same = known.value(venue.get());
        entries.push_back(same ? *same : Entry(venue));
        entries.back().isSaved = savedKeys.contains(entries.back().key);
    }
    lastSorting.reset();
    lastFilters.reset();
}

// ---- the order ----

// Equal ones stay as they were found.
template<class Key> VenueList::Places VenueList::orderedBy(Key keyOf, bool isDescending) const {
    std::vector<std::decay_t<decltype(keyOf(entries.front()))>> keys;
    keys.reserve(entries.size());
    for (const Entry &entry : entries) keys.push_back(keyOf(entry));
    struct Ranked {
        decltype(headOf(keys.front())) head;
        int place;
    };
    std::vector<Ranked> ranked(entries.size());
    for (int i = 0; i < int(ranked.size()); ++i) ranked[size_t(i)] = {headOf(keys[size_t(i)]), i};
    std::ranges::sort(ranked, [&keys, isDescending](const Ranked &a, const Ranked &b) {
        const Ranked &first = isDescending ? b : a, &second = isDescending ? a : b;
        if (first.head != second.head) return first.head < second.head;
        const int order = compareBehindHead(keys[size_t(first.place)], keys[size_t(second.place)]);
        return order != 0 ? order < 0 : a.place < b.place;
    });
    Places places;
    places.reserve(ranked.size());
    for (const Ranked &each : ranked) places.push_back(each.place);
    return places;
}

// The same, quicker where many share a text.
template<class Text> VenueList::Places VenueList::groupedBy(Text textOf, bool isDescending, Blanks blanks) const {
    QHash<QString, Places> groups;
    for (int place = 0; place < int(entries.size()); ++place) groups[textOf(entries[size_t(place)])].push_back(place);
    QStringList texts = groups.keys();
    std::ranges::sort(texts);
    if (isDescending) std::ranges::reverse(texts);
    if (blanks == Blanks::Last && texts.removeOne(QString())) texts << QString();
    Places places;
    places.reserve(entries.size());
    for (const QString &text : std::as_const(texts)) {
        const Places &group = groups[text];
        places.insert(places.end(), group.begin(), group.end());
    }
    return places;
}

VenueList::Places VenueList::ordered(VenueSortBy order) const {
    using Sort = VenueSortBy;
    const auto city = [](const Entry &entry) { return cityOf(entry.venue->location).toLower(); };
    const auto tier = [](const Entry &entry) { return entry.venue->venueTier.value_or("").trimmed().toLower(); };
    const auto type = [](const Entry &entry) { return entry.venue->venueType.value_or("").trimmed().toLower(); };
    const auto capacity = [](const Entry &entry) { return entry.capacity; };
    const auto score = [](const Entry &entry) { return entry.venue->relativeScore.value_or(0); };
    switch (order) {
    case Sort::CityAZ:
    case Sort::CityZA:
        return groupedBy(city, order == Sort::CityZA);
    case Sort::CapacityHighLow:
    case Sort::CapacityLowHigh:
        return orderedBy(capacity, order == Sort::CapacityHighLow);
    case Sort::ScoreBestToWorst:
    case Sort::ScoreWorstToBest:
        return orderedBy(score, order == Sort::ScoreBestToWorst);
    case Sort::TierAZ:
    case Sort::TierZA:
        return groupedBy(tier, order == Sort::TierZA, Blanks::Last);
    case Sort::TypeAZ:
    case Sort::TypeZA:
        return groupedBy(type, order == Sort::TypeZA, Blanks::Last);
    default:
        return orderedBy([](const Entry &entry) { return entry.name; }, order == Sort::NameZA);
    }
}

VenueList::Places VenueList::ordered(const ColumnSort &sort) const {
    const bool isDescending = !sort.isAscending;
    switch (sort.column) {
    case VenueColumn::Location:
        return groupedBy([](const Entry &entry) { return entry.venue->location; }, isDescending);
    case VenueColumn::Type:
        return groupedBy([](const Entry &entry) { return entry.venue->venueType.value_or(QString()); }, isDescending);
    case VenueColumn::Mentions:
        return orderedBy([](const Entry &entry) { return entry.venue->mentionCount; }, isDescending);
    case VenueColumn::Capacity:
        return orderedBy([](const Entry &entry) { return entry.capacity; }, isDescending);
    default:
        return orderedBy([](const Entry &entry) { return entry.venue->venueName; }, isDescending);
    }
}

const VenueList::Places &VenueList::inOrder(const Sorting &wanted) const {
    if (lastSorting != wanted) sorted = wanted.column ? ordered(*wanted.column) : ordered(wanted.order);
    lastSorting = wanted;
    return sorted;
}

// ---- what is shown ----

const VenueList::Places &VenueList::passing(VenueFilters filters) const {
    filters.mainListSearchTerm.clear();
    if (filters == lastFilters) return filtered;
    const CountryTest countries(filters.mainListSelectedCountries);
    const QStringList &artists = filters.mainListSelectedArtists, &cities = filters.mainListSelectedCities;
    const VenueSortBy order = filters.mainListSortBy;
    const auto passes = [&](const Entry &entry) {
        const Venue &venue = *entry.venue;
        const auto played = [&venue](const QString &artist) { return venue.artists.contains(artist); };
        return (artists.isEmpty() || std::ranges::any_of(artists, played)) && countries.holds(venue.location) &&
               (cities.isEmpty() || cities.contains(cityOf(venue.location))) &&
               isOfSize(venue, filters.mainListSelectedSizeRanges) &&
               isOfType(venue, filters.mainListSelectedVenueTypes, filters.mainListIncludeUnknownVenueTypes) &&
               (order != VenueSortBy::AddedToTour || entry.isSaved) &&
               (order != VenueSortBy::NotAddedToTour || !entry.isSaved);
    };
    filtered.clear();
    for (const int place : inOrder({order, filters.mainListColumnSort}))
        if (passes(entries[size_t(place)])) filtered.push_back(place);
    lastFilters = std::move(filters);
    return filtered;
}

ListedVenues VenueList::listed(const VenueFilters &filters) const {
    const QStringMatcher term(searchText(filters.mainListSearchTerm));
    ListedVenues listed;
    for (const int place : passing(filters)) {
        const Entry &entry = entries[size_t(place)];
        if (term.indexIn(entry.searched) < 0) continue;
        listed.venues << entry.venue;
        if (entry.lacksCapacity) listed.withoutCapacity << entry.venue;
        if (entry.lacksPlace) listed.withoutPlace << entry.venue;
    }
    return listed;
}

HeldVenues VenueList::holding(const QList<Shared<Venue>> &inSight, const QList<Shared<Venue>> &shown) const {
    QHash<QString, Shared<Venue>> latest;
    for (const auto &venue : inSight) latest.insert(venue->key(), nullptr);
    for (const Entry &entry : entries)
        if (const auto seen = latest.find(entry.key); seen != latest.end()) *seen = entry.venue;
    QList<Shared<Venue>> held;
    for (const auto &venue : inSight)
        if (const auto now = latest.value(venue->key())) held << now;

    Shared<Venue> anchor; // they stand where this one belongs, best one that is still as it was
    for (const auto *venues : {&inSight, &std::as_const(held)})
        for (const auto &venue : *venues)
            if (!anchor && shown.contains(venue)) anchor = venue;
    HeldVenues result;
    for (const auto &venue : shown) {
        if (venue == anchor) result.first = result.venues.size();
        if (!held.contains(venue)) result.venues << venue;
    }
    for (qsizetype i = 0; i < held.size(); ++i) result.venues.insert(result.first + i, held[i]);
    return result;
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
    for (const char *marker : artistMarkers) artists.remove(marker);
    VenueFilterOptions options{.artists = sortedTexts(artists),
                               .countries = sortedTexts(countries),
                               .cities = sortedTexts(cities),
                               .sizeRanges = {unknownCapacity},
                               .venueTypes = sortedTexts(types)};
    for (const VenueSize &size : venueSizes) options.sizeRanges << size.label;
    return options;
}
