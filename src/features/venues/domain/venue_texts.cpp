#include "features/venues/domain/venue_texts.h"

Venue withTexts(Venue venue, const VenueContactTexts &texts) {
    const QString address = venue.contactEmail.value_or(LowerCaseText(QString()));
    venue.contactEmail = LowerCaseText(texts.contactEmail.trimmed());
    if (*venue.contactEmail != address) venue.contactVerificationStatus = "Unverified";
    venue.contactFirstName = texts.contactFirstName.trimmed();
    venue.contactLastName = texts.contactLastName.trimmed();
    venue.contactLinkedIn = texts.contactLinkedIn.trimmed();
    venue.contactPhone = texts.contactPhone.trimmed();
    venue.website = texts.website.trimmed();
    return venue;
}

Venue withTexts(Venue venue, const VenueDetailTexts &texts) {
    if (texts.capacity) {
        venue.capacity = texts.capacity->trimmed();
        venue.isCapacityConfident = true;
    }
    if (texts.latitude) venue.latitude = texts.latitude->trimmed();
    if (texts.longitude) venue.longitude = texts.longitude->trimmed();
    return venue;
}
