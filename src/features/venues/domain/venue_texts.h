#pragma once
// What a user types into the fields of a venue.
#include "features/tours/domain/venue.h"

struct VenueContactTexts { // what isn't given stays as it is
    std::optional<QString> contactEmail, contactFirstName, contactLastName, contactLinkedIn, contactPhone, website;
    bool operator==(const VenueContactTexts &) const = default;
};
Venue withTexts(Venue venue, const VenueContactTexts &texts); // another address has to be verified anew

struct VenueDetailTexts { // likewise
    std::optional<QString> capacity, latitude, longitude;
    bool operator==(const VenueDetailTexts &) const = default;
};
Venue withTexts(Venue venue, const VenueDetailTexts &texts); // who types a capacity is sure of it

// Why a text can't be stored as one; empty when it can.
QString latitudeProblem(const QString &text);
QString longitudeProblem(const QString &text);

struct NewVenueTexts {
    QString venueName, city, country, streetAddress, capacity;
    QString contactFirstName, contactLastName, contactEmail, contactPhone, website;
    bool operator==(const NewVenueTexts &) const = default;
};
Venue venueOf(const NewVenueTexts &texts, const QString &uuid); // it is never taken for another of its name
