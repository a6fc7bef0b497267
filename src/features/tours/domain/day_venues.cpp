#include "features/tours/domain/day_venues.h"

#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/venue.h"

namespace {

QString exactly(const QString &text) { return text; }

} // namespace

// The first that matches, in the order of the venues.
Shared<Venue> DayVenues::Index::find(std::optional<Places> &places, QString (*form)(const QString &),
                                     const QString &name, const Match &matches) const {
    if (!places) {
        places.emplace().reserve(venues.size());
        for (qsizetype i = 0; i < venues.size(); ++i) places->append({qHash(form(venues[i]->venueName)), i});
        std::ranges::sort(*places);
    }
    const size_t hash = qHash(name);
    auto place = std::ranges::lower_bound(*places, hash, {}, &Places::value_type::first);
    for (; place != places->end() && place->first == hash; ++place)
        if (matches(*venues[place->second])) return venues[place->second];
    return nullptr;
}

Shared<Venue> DayVenues::Index::at(const ItineraryItem &day) const {
    const QString name = loose(day.venueName), place = loose(day.locationName);
    if (name.isEmpty()) return nullptr;
    auto exact = find(byName, &exactly, day.venueName, [&day](const Venue &venue) {
        return venue.venueName == day.venueName && venue.location == day.locationName;
    });
    if (exact) return exact;
    return find(byLooseName, &loose, name,
                [&](const Venue &venue) { return loose(venue.venueName) == name && loose(venue.location) == place; });
}

Shared<Venue> DayVenues::Index::named(const QString &looseName) const {
    return find(byLooseName, &loose, looseName,
                [&looseName](const Venue &venue) { return loose(venue.venueName) == looseName; });
}

DayVenues::DayVenues(const Tour &tour) : savedVenues(tour.savedVenues), discoveredVenues(tour.discoveredVenues) {}

Shared<Venue> DayVenues::saved(const ItineraryItem &day) const { return savedVenues.at(day); }

QString DayVenues::hallOf(const Venue &venue) const {
    const auto first = saved({.date = {}, .venueName = venue.venueName, .locationName = venue.location});
    return first ? first->key() : venue.key();
}

ContactState DayVenues::contact(const ItineraryItem &day) const {
    if (const auto venue = savedVenues.at(day)) return {venue->contacted, venue->key()};
    if (const auto venue = discoveredVenues.at(day)) return {.isContacted = venue->contacted};
    const QString name = loose(day.venueName);
    if (name.isEmpty()) return {};
    for (const Index *index : {&savedVenues, &discoveredVenues})
        if (const auto venue = index->named(name)) return {.isContacted = venue->contacted};
    return {};
}
