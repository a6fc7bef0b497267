#include "features/tours/domain/venue_findings.h"

bool isKnown(const std::optional<QString> &value) {
    static const QSet<QString> placeholders{"", "n/a", "error", "not provided", "not found"};
    return value && !placeholders.contains(value->trimmed().toLower());
}

Venue withFindings(Venue venue, const FoundCoordinates &found) {
    const bool hadPlace = isKnown(venue.latitude) && isKnown(venue.longitude);
    if (hadPlace && !(isKnown(found.latitude) && isKnown(found.longitude))) return venue;
    venue.latitude = found.latitude;
    venue.longitude = found.longitude;
    return venue;
}

Venue withFindings(Venue venue, const FoundCapacity &found) {
    if (isKnown(venue.capacity) && !isKnown(found.capacity)) return venue;
    venue.capacity = found.capacity;
    venue.isCapacityConfident = found.isCapacityConfident;
    return venue;
}
