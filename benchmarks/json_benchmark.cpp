// Reads and writes a large tour, beside QJsonDocument, which sorts the members and turns 3.0 into 3.
#include "core/values/ids.h"
#include "core/values/json.h"
#include "features/tours/domain/tour.h"
#include "features/tours/domain/venue.h"

#include <QElapsedTimer>
#include <QJsonDocument>

#include <cstdio>

namespace {

Venue venue(int number) {
    const QString name = QString("The Old Brewery No. %1").arg(number),
                  site = QString("https://brewery%1.example.org").arg(number);
    Venue venue;
    venue.venueName = name;
    venue.location = "Freiburg im Breisgau";
    venue.streetAddress = QString("Güterstraße %1, 79098 Freiburg").arg(number);
    venue.venueId = randomUuid();
    for (int i = 0; i < 8; ++i) venue.artists << QString("Band %1 of the Night").arg(number % 97 + i);
    venue.capacity = QString::number(100 + number);
    venue.latitude = "47.9959";
    venue.longitude = "7.85222";
    venue.contactEmail = QString("booking@brewery%1.example.org").arg(number);
    venue.alternativeEmails = {QString("office@brewery%1.example.org").arg(number)};
    venue.website = site;
    venue.facebookUrl = "https://social.example.com/brewery" + QString::number(number);
    venue.about = QString("A hall with a long history.\nStage: 8 × 6 m, \"Die Bühne\" since 1974. ").repeated(8);
    venue.availableDates = {DateTime(QDate(2026, 5, 1).addDays(number % 90)),
                            DateTime(QDate(2026, 6, 1).addDays(number % 60))};
    venue.relativeScore = 0.37 + number % 50 / 100.0;
    return venue;
}

Tour tour(int venues) {
    Tour tour;
    tour.id = "tour_1765432100000";
    tour.name = "Spring in the South";
    for (int i = 0; i < venues; ++i) tour.savedVenues.append(shared(venue(i)));
    return tour;
}

template<class F> void measure(const char *what, F work) {
    double best = 1e9;
    for (int i = 0; i < 15; ++i) {
        QElapsedTimer timer;
        timer.start();
        const auto result = work();
        best = std::min(best, double(timer.nsecsElapsed()) / 1e6);
    }
    std::printf("%-34s %6.1f ms\n", what, best);
}

} // namespace

int main() {
    const Tour large = tour(2000);
    const QByteArray text = Json(large.toMap()).toUtf8();
    const Json json = Json::parse(QByteArrayView(text)).value();
    const auto document = QJsonDocument::fromJson(text);
    std::printf("a tour of 2,000 venues, %.1f MB\n", double(text.size()) / 1e6);
    measure("parse", [&] { return Json::parse(QByteArrayView(text)); });
    measure("parse with QJsonDocument", [&] { return QJsonDocument::fromJson(text); });
    measure("write", [&] { return json.toUtf8(); });
    measure("write with QJsonDocument", [&] { return document.toJson(QJsonDocument::Compact); });
    measure("make the records from the tree", [&] { return Tour::fromMap(json); });
    measure("make the tree from the records", [&] { return large.toMap(); });
}
