#include "features/tours/data/answered_tour.h"

#include <gtest/gtest.h>

// A web service that leaves out what it doesn't know must not spread what a newer version wrote of one day.
TEST(AnsweredTour, WhatIsNotToldStaysWithItsOwnDay) {
    const auto day = [](const char *date, const char *venue, Json extras = {}) {
        JsonObject map{{"date", date}, {"activity", "Day Off"}, {"venueName", venue}};
        if (!extras.isNull()) map.set("extras", std::move(extras));
        return Json(map);
    };
    const auto tour = [](Json::List days) {
        return JsonObject{{"id", "t"},
                          {"name", "North"},
                          {"tourPlan", Json::List{JsonObject{{"createdAt", "2026-01-01T00:00:00.000"},
                                                             {"itinerary", std::move(days)}}}}};
    };
    const Json::List extras{"sauna"};
    const JsonObject known =
        Tour::fromMap(tour({day("2026-03-01", ""), day("2026-03-02", "", extras), day("2026-03-03", "")})).toMap();
    const JsonObject told =
        readAnswer(tour({day("2026-03-01", ""), day("2026-03-02", "Hall"), day("2026-03-03", "")}), known);
    QStringList found;
    for (const Json &each : told[u"tourPlan"].list()[0][u"itinerary"].list()) found << each[u"extras"].text();
    EXPECT_EQ(found, QStringList({"null", "[sauna]", "null"}));
}
