#pragma once
// Finds the venue of an itinerary's day among those of the tour: one that is named and placed exactly like the day,
// else one that differs by case or outer blanks alone.
//     const DayVenues venues(tour);
//     if (const auto venue = venues.saved(day)) ...
#include "features/tours/domain/venue_names.h"

struct ItineraryItem;

struct ContactState {
    bool isContacted = false;
    QString venueKey; // of the saved venue whose state it is; empty when it can't be changed from here
    bool operator==(const ContactState &) const = default;
};

class DayVenues {
public:
    explicit DayVenues(const Tour &tour);
    Shared<Venue> saved(const ItineraryItem &day) const; // none when the venue isn't saved
    QString hallOf(const Venue &venue) const; // the key of the first one that is saved with its name and place

    // Also looks at the discovered venues, and for one that is known by the name alone.
    ContactState contact(const ItineraryItem &day) const;

private:
    // By hashes of the names, sorted: made in a moment for thousands of venues, and only when a day asks for it.
    class Index {
    public:
        explicit Index(const QList<Shared<Venue>> &venues) : venues(venues) {}
        Shared<Venue> at(const ItineraryItem &day) const;
        Shared<Venue> named(const QString &looseName) const;

    private:
        using Places = QList<std::pair<size_t, qsizetype>>; // hash of a name, and where its venue stands
        using Match = std::function<bool(const Venue &venue)>;
        Shared<Venue> find(std::optional<Places> &places, QString (*form)(const QString &), const QString &name,
                           const Match &matches) const;

        const QList<Shared<Venue>> venues;
        mutable std::optional<Places> byName, byLooseName;
    };
    Index savedVenues, discoveredVenues;
};
