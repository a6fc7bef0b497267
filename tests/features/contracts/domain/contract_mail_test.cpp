#include "features/contracts/domain/contract_mail.h"

#include "features/tours/domain/itinerary_days.h"
#include "features/tours/domain/venue.h"

#include <gtest/gtest.h>

namespace {

const DateTime march(QDate(2026, 3, 5)), may(QDate(2026, 5, 9));

Tour tourWith(const Venue &venue, const QList<Shared<ItineraryItem>> &days = {}) {
    return {.artist = "Aurora",
            .tourManager = "Tim",
            .savedVenues = {shared(venue)},
            .tourPlans = {shared(TourPlan{.itinerary = days})}};
}

TEST(ContractMail, IsFilledForItsClient) {
    const QString text = "<p>Hi {{Contact Name}},</p><p>[Contact Name]: Document Name, Show Date, Your Name</p>";
    const SavedDocument contract{
        .documentName = "Artist Name Deal", .clientId = "Hall-Leeds", .clientName = "Hall", .clientType = "venue"};
    Venue hall{.venueName = "Hall",
               .location = "Leeds",
               .contactFirstName = "Not provided",
               .contactEmail = LowerCaseText("sam@hall.example"),
               .availableDates = {may}};
    const auto body = [&](const Tour &tour) { return contractMail(contract, tour, text).body; };
    EXPECT_EQ(body(tourWith(hall)), "<p>Hi there,<br/><br/>[Hall]: Artist Name Deal, May 9, 2026, Tim</p>");
    hall.availableDates = {march, may};
    Tour moved = tourWith(hall, {shared(ItineraryItem{.date = march, .activity = travelDay})}); // chosen dates leave it
    moved.startDate = moved.endDate = may;
    EXPECT_TRUE(body(moved).contains("Deal, May 9, 2026, Tim")) << "the tour isn't in March any more";
    moved.startDate = moved.endDate = may.addDays(1);
    EXPECT_TRUE(body(moved).contains("Deal, TBD, Tim"));
    hall.contactFirstName = "Sam & Jo";
    const auto show =
        shared(ItineraryItem{.date = march, .activity = showDay, .venueName = "Hall", .locationName = "Leeds"});
    EXPECT_EQ(body(tourWith(hall, {show})),
              "<p>Hi Sam &amp; Jo,<br/><br/>[Sam &amp; Jo]: Artist Name Deal, Mar 5, 2026, Tim</p>");
    const auto second = shared(movedTo(*show, {.day = 2, .date = march.addDays(1)}));
    EXPECT_TRUE(body(tourWith(hall, {show, second})).contains("Deal, Mar 5, 2026 and Mar 6, 2026, Tim"));
    EXPECT_EQ(contractMail(contract, tourWith(hall), text).recipient, "sam@hall.example");
    EXPECT_EQ(body({.artist = "Aurora"}), "<p>Hi there,<br/><br/>[there]: Artist Name Deal, TBD, Aurora</p>");
}

} // namespace
