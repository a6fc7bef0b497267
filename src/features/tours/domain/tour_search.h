#pragma once
// How lists of tours are ordered and narrowed.
#include "features/tours/domain/tour_listing.h"

TourRefs sortedTours(TourRefs tours, TourSortOrder order);

enum class TourStatusFilter { All, Upcoming, Completed }; // of the list of all tours

// An artist by whom a list can be narrowed.
struct ArtistChoice {
    QString key; // the id, or the name of an artist that tours know by name alone
    QString name;
    bool operator==(const ArtistChoice &) const = default;
};
QList<ArtistChoice> artistChoices(const QList<Shared<Artist>> &artists, const TourRefs &tours);

QStringList filterCountries(); // by which a list can be narrowed

// What is empty narrows nothing.
struct TourFilters {
    QString search;      // in the tour's name or its artist's
    QStringList artists; // keys of their choices
    QStringList colors;
    QStringList countries;
    int daysAhead = 0; // starts today or at most so many days later
    int daysBack = 0;  // was created today or at most so many days before
    bool operator==(const TourFilters &) const = default;
};
TourRefs filteredTours(const TourRefs &tours, const TourFilters &filters, const QList<ArtistChoice> &artists,
                       QDate today);
