#pragma once
// The main venue list of a tour: which venues pass the filters, in which order, and what each filter offers. It is made
// when the venues change, and then answers each key that is typed quickly.
#include "features/tours/domain/tour.h"
#include "features/venues/domain/venue_filters.h"

struct VenueFilterOptions {
    QStringList artists, countries, cities, sizeRanges, venueTypes;
    bool operator==(const VenueFilterOptions &) const = default;
};

class VenueList {
public:
    VenueList() = default;
    VenueList(const QList<Shared<Venue>> &venues, const QList<Shared<Venue>> &saved);

    qsizetype size() const { return qsizetype(entries.size()); }
    QList<Shared<Venue>> shown(const VenueFilters &filters) const;
    VenueFilterOptions options(const QStringList &selectedCountries) const;

private:
    struct Entry {
        Shared<Venue> venue;
        QString name, location, city; // in lower case
        int capacity = 0;
        bool isSaved = false;
    };
    using Order = std::vector<const Entry *>;
    const Order &inOrder(VenueSortBy order) const;

    std::vector<Entry> entries;
    mutable std::optional<VenueSortBy> lastOrder; // what is sorted once stays so between two keys
    mutable Order sorted;
};
