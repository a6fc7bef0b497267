#pragma once
// The main venue list of a tour: which venues pass the filters, in which order, and what each filter offers. It is made
// when the venues change, and then answers each key that is typed quickly.
#include "features/tours/domain/tour.h"
#include "features/venues/domain/venue_filters.h"

struct VenueFilterOptions {
    QStringList artists, countries, cities, sizeRanges, venueTypes;
    bool operator==(const VenueFilterOptions &) const = default;
};

struct ListedVenues {
    QList<Shared<Venue>> venues;
    QList<Shared<Venue>> withoutCapacity, withoutPlace; // of them
};

struct HeldVenues {
    QList<Shared<Venue>> venues;
    qsizetype first = 0; // of those that are held
};

class VenueList {
public:
    VenueList() = default;
    VenueList(const QList<Shared<Venue>> &venues, const QList<Shared<Venue>> &saved);
    void update(const QList<Shared<Venue>> &venues, const QList<Shared<Venue>> &saved); // quick when few have changed

    qsizetype size() const { return qsizetype(entries.size()); }
    ListedVenues listed(const VenueFilters &filters) const;
    QList<Shared<Venue>> shown(const VenueFilters &filters) const { return listed(filters).venues; }
    VenueFilterOptions options(const QStringList &selectedCountries) const;

    // The venues shown, but those that the user has in sight stay side by side as they are, also when what has changed
    // would carry them elsewhere or out of the list.
    HeldVenues holding(const QList<Shared<Venue>> &inSight, const QList<Shared<Venue>> &shown) const;

private:
    struct Entry {
        explicit Entry(const Shared<Venue> &venue);
        Shared<Venue> venue;
        QString key;
        QString name, searched; // with the location: as it is sorted, and as it is found
        bool lacksCapacity, lacksPlace, isSaved = false;
        int capacity; // -1 when it is unknown
    };
    struct Sorting {
        VenueSortBy order;
        std::optional<ColumnSort> column;
        bool operator==(const Sorting &) const = default;
    };
    using Places = std::vector<int>; // of entries
    const Places &inOrder(const Sorting &wanted) const;
    const Places &passing(VenueFilters filters) const; // whatever is searched for
    Places ordered(VenueSortBy order) const;
    Places ordered(const ColumnSort &sort) const;
    template<class Key> Places orderedBy(Key keyOf, bool isDescending) const;
    enum class Blanks { Sorted, Last };
    template<class Text> Places groupedBy(Text textOf, bool isDescending, Blanks blanks = Blanks::Sorted) const;

    std::vector<Entry> entries;
    mutable std::optional<Sorting> lastSorting; // what is sorted and filtered once stays so between two keys
    mutable std::optional<VenueFilters> lastFilters;
    mutable Places sorted, filtered;
};
