#pragma once
// What a user types into the fields of a venue.
#include "features/tours/domain/venue.h"

struct VenueContactTexts { // all of them, as they stand in their fields
    QString contactEmail, contactFirstName, contactLastName, contactLinkedIn, contactPhone, website;
};
Venue withTexts(Venue venue, const VenueContactTexts &texts); // another address has to be verified anew

struct VenueDetailTexts { // what isn't given stays as it is
    std::optional<QString> capacity, latitude, longitude;
};
Venue withTexts(Venue venue, const VenueDetailTexts &texts); // who types a capacity is sure of it
