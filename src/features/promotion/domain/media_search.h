#pragma once
// A search for media outlets around venues of a tour, or around any other place.
#include "features/promotion/domain/media_outlets.h"

struct MediaSearchForm { // as the user fills it in
    bool isAroundVenues = true;
    QStringList venues; // their keys
    QString location;
    bool hasSurroundings = false;
    QString radius; // as typed; 50 when it is no number
    QString radiusUnit = "km";
    bool isEmpty() const { return isAroundVenues ? venues.isEmpty() : location.trimmed().isEmpty(); }
};

struct MediaPlace {
    QString location; // "Leeds, UK"
    QString source;   // "The Anchor": what the outlets are listed under
    bool operator==(const MediaPlace &) const = default;
};
struct MediaSearch {
    QList<MediaPlace> places;
    QString radius = {};   // "50 km" around each; nothing when the place itself is enough
    int missingVenues = 0; // that the user has chosen and the tour no longer has
    bool operator==(const MediaSearch &) const = default;
};
MediaSearch searchFor(const MediaSearchForm &form, const Tour &tour);

bool wasSearched(const MediaSearchForm &form, const Tour &tour); // around one of them

struct MediaSearchReport {
    int found = 0;
    QStringList withoutOutlets, failed; // places
    QString problem;                    // of the first that failed
    int missingVenues = 0;
    QString text() const;
};
