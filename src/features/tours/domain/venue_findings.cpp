#include "features/tours/domain/venue_findings.h"

bool isKnown(const std::optional<QString> &value) {
    const QString text = value.value_or(QString()).trimmed();
    return !text.isEmpty() && text != "N/A" && text != "Error" && text != "Not provided";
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
