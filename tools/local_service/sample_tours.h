#pragma once
// Tours like those of a working band: routes that can be driven, shows in every state, sheets, contracts, invoices and
// press.
#include "core/values/json.h"

#include <QDate>
#include <QStringList>

namespace local_service {

struct Act {
    QString id, name, genre, bio, colour;
    QString image;       // name of its picture in the service's image storage
    QStringList members; // "Ingrid Solberg: vocals, guitar"
    QStringList songs;
};
const QList<Act> &sampleActs();

struct TourSketch {
    enum Progress { Idea, Planned, Booked }; // only dates and an artist; a route; shows that are confirmed one by one

    QString name;
    const Act *act = nullptr;
    QDate start;
    int days = 14;
    QStringList towns; // the route, "Leeds", "Glasgow", ...
    Progress progress = Booked;
    QString colour = "none", manager, agent;
    int savedVenues = 0; // at least this many; the shows' own always come along
    QList<int> weekdays; // plays only on these, 1 = Monday
};

// As it is uploaded. What lies before today is played and paid, what lies ahead is on its way.
JsonObject sampleTour(const TourSketch &sketch, QDate today);

struct SampleSize {
    int tours = 300, largeTours = 20, venuesOfLargeTour = 2000;
};
QList<JsonObject> manySampleTours(SampleSize size, QDate today);

} // namespace local_service
