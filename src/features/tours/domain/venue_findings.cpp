#include "features/tours/domain/venue_findings.h"

#include "features/tours/domain/venue.h"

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

Venue withFindings(Venue venue, const FoundContact &found) {
    const auto take = [](auto &value, const std::optional<QString> &news) {
        if (isKnown(news)) value = news->trimmed();
    };
    take(venue.contactFirstName, found.firstName);
    take(venue.contactLastName, found.lastName);
    take(venue.contactEmail, found.email);
    take(venue.contactPhone, found.phone);
    take(venue.contactLinkedIn, found.linkedIn);
    take(venue.website, found.website);
    take(venue.logoUrl, found.logoUrl);
    if (found.contactStatus) venue.contactStatus = found.contactStatus;
    if (found.verificationStatus) venue.contactVerificationStatus = *found.verificationStatus;
    if (found.verificationAttempts) venue.contactVerificationAttempts = *found.verificationAttempts;
    for (const auto &[news, list] : {std::pair(&found.failedEmails, &venue.failedVerificationEmails),
                                     std::pair(&found.alternativeEmails, &venue.alternativeEmails)})
        for (const QString &address : *news)
            if (!list->contains(address)) *list << address;
    return venue;
}
