#include "features/tours/domain/invoice.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/saved_document.h"
#include "features/tours/domain/show_schedule.h"
#include "local_service/sample_tours.h"

#include "features/tours/domain/tour.h"
#include "features/tours/domain/venue.h"

#include <gtest/gtest.h>

using namespace local_service;

namespace {

const QDate today(2026, 5, 10);

TourSketch sketch(TourSketch::Progress progress) {
    return {.name = "Northern Lights",
            .act = &sampleActs().first(),
            .start = today.addDays(-20),
            .days = 60,
            .towns = {"Leeds", "Glasgow", "Paris"},
            .progress = progress,
            .manager = {},
            .agent = {},
            .weekdays = {}};
}

QSet<QString> statusesOf(const auto &records) {
    QSet<QString> all;
    for (const auto &record : records) all.insert(record->issuedStatus);
    return all;
}

TEST(SampleToursTest, AreReadWholeAndWrittenBackAsTheyWere) {
    for (const auto progress : {TourSketch::Idea, TourSketch::Planned, TourSketch::Booked}) {
        const JsonObject uploaded = sampleTour(sketch(progress), today);
        const JsonObject written = Tour::fromMap(uploaded).toJson();
        for (const auto &[key, value] : uploaded) EXPECT_EQ(written[key], value) << key.toStdString();
        EXPECT_EQ(written.size(), uploaded.size());
    }
}

TEST(SampleToursTest, HaveShowsAndPapersInEveryState) {
    const Tour tour = Tour::fromMap(sampleTour(sketch(TourSketch::Booked), today));
    EXPECT_EQ(statusesOf(tour.invoices), QSet<QString>({"paid", "issued", "not_issued"}));
    EXPECT_EQ(statusesOf(tour.documents), QSet<QString>({"signed", "issued", "not_issued"}));
    QSet<QString> advances;
    for (const auto &venue : tour.savedVenues)
        if (venue->confirmedSchedule) advances.insert(venue->confirmedSchedule->status);
    EXPECT_EQ(advances, QSet<QString>({"confirmed", "venue_submitted", "pending_venue", "draft"}));
}

TEST(SampleToursTest, EveryShowDayIsAtASavedVenue) {
    const Tour tour = Tour::fromMap(sampleTour(sketch(TourSketch::Booked), today));
    QSet<std::pair<QString, QString>> saved;
    for (const auto &venue : tour.savedVenues) saved.insert({venue->venueName, venue->location});
    ASSERT_EQ(tour.tourPlans.size(), 1);
    for (const auto &day : tour.tourPlans.first()->itinerary)
        if (day->activity == "Show Day") EXPECT_TRUE(saved.contains({day->venueName, day->locationName})) << day->day;
}

TEST(SampleToursTest, ComeInAnyNumberAndSize) {
    const auto tours = manySampleTours({.tours = 3, .largeTours = 1, .venuesOfLargeTour = 500}, today);
    ASSERT_EQ(tours.size(), 3);
    EXPECT_GE(tours[0][u"savedVenues"].list().size(), 500);
    EXPECT_LT(tours[1][u"savedVenues"].list().size(), 200);
    QSet<QString> ids;
    for (const auto &tour : tours) ids.insert(tour[u"id"].toString());
    EXPECT_EQ(ids.size(), 3);
}

} // namespace
