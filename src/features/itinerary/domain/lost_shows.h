#pragma once
// What a change of a tour would take away with the schedules of confirmed shows. Whoever un-confirms a show, replaces
// its venue or removes it asks the user first:
//     const LostShows lost = lostShows(tour, withoutVenueShow(tour, venueKey));
//     if (!lost.isEmpty() && !co_await showConfirmationDialog(this, "Un-confirm Show?", questionAbout(lost), ...
#include "core/utils/date_format.h"
#include "features/tours/domain/tour.h"

struct ShowSchedule;

struct LostShow {
    QString venueKey, venueName;
    QStringList contents; // "guest list", "setlist"
    bool operator==(const LostShow &) const = default;
};
using LostShows = QList<LostShow>;

QStringList contentsOf(const ShowSchedule &schedule); // none of an untouched draft

LostShows lostShows(const Tour &before, const Tour &after); // those that held something
QString questionAbout(const LostShows &lost);

// "The show at Hall on Mar 2, 2026 will no longer be confirmed." Empty when all confirmed shows stay.
QString questionAboutConfirmed(const Tour &before, const Tour &after, const DateFormat &format);
