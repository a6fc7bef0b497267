#pragma once
// The shared venue data of all users: about twenty places to play in every town, the same ones at each start.
#include "local_service/places.h"

#include "core/values/json.h"

#include <QStringList>

#include <span>

namespace local_service {

struct ListedVenue {
    QString id, name, type, street;
    const Place *place = nullptr;
    Point position;
    int capacity = 0;
    QString firstName, lastName, email, phone, website; // of the booking contact; no e-mail: not known yet
    QStringList artists;                                // who played there
    double score = 0;
    QString tier;
    bool closed = false; // for good
};

QString tierOf(double score);

const QList<ListedVenue> &venueDirectory();
const ListedVenue *venueWithId(const QString &id);
const ListedVenue *venueNamed(const QString &name, const QString &location);
std::span<const ListedVenue> venuesIn(const Place &place);

QString slugOf(const QString &name); // "the-lantern-rooms"

JsonObject webServiceRow(const ListedVenue &venue); // {"venue_id": ..., "venue_name": ...}
JsonObject tourVenue(const ListedVenue &venue);     // {"venueName": ..., "venueId": ...}, as a tour keeps it

} // namespace local_service
