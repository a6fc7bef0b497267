#pragma once
// What the gig-listing site's pages say of cities and their venues, and a web search of a venue's capacity.
#include "core/values/records.h"

struct Venue;

QString gigSiteId(const QString &venueId); // the venue's number on the gig-listing site; empty when it has none

// The number of the metro area that a search for a city leads to.
std::optional<QString> metroAreaIn(const QString &html, const QString &city);

struct MetroAreaVenue {
    QString venueName, venueId;
    QString location; // as the site calls the city
    QString url;
    bool operator==(const MetroAreaVenue &) const = default;
};
QList<MetroAreaVenue> metroAreaVenues(const QString &html, const QString &site);

struct VenueDetails {
    std::optional<QString> streetAddress; // the street alone
    std::optional<QString> postcode;
    std::optional<QString> lat, lon;
    std::optional<QString> phone, website, facebookUrl, logoUrl;
    bool operator==(const VenueDetails &) const = default;
};
VenueDetails venueDetails(const QString &html, const QString &address); // where the page lies

// Its street address and place. What the page doesn't tell stays as it is.
Venue withDetails(Venue venue, const VenueDetails &found);

QString searchResultText(const QString &html); // what a reader of the page sees of the results
