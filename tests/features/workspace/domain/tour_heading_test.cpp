#include "features/workspace/domain/tour_heading.h"

#include <gtest/gtest.h>

namespace {

const QDate today(2026, 3, 14);
const DateFormat monthAndYear("MMM yyyy");

TEST(TourHeading, TellsWhoIsOnTheRoadAndWhen) {
    const auto headingWith = [](const QString &artist, std::optional<QString> manager, std::optional<QString> agent) {
        Tour tour{.name = "Northern Lights"};
        tour.artist = artist;
        tour.startDate = DateTime(QDate(2026, 3, 1));
        tour.endDate = DateTime(QDate(2026, 5, 2));
        tour.tourManager = manager;
        tour.bookingAgent = agent;
        return headingOf(tour, today, monthAndYear);
    };
    const TourHeading whole = headingWith("Glass Harbour", "Jonas", "Mara");
    EXPECT_EQ(whole.artist, "Glass Harbour (Mar 2026 - May 2026)");
    EXPECT_EQ(whole.shortArtist, whole.artist);
    EXPECT_EQ(whole.people, (QStringList{"Tour Manager: Jonas", "Booking Agent: Mara"}));

    const TourHeading nameless = headingWith("", {}, "");
    EXPECT_EQ(nameless.artist, " (Mar 2026 - May 2026)");
    EXPECT_EQ(nameless.shortArtist, "");
    EXPECT_EQ(nameless.people, QStringList());
    EXPECT_EQ(headingOf(Tour{}, today, monthAndYear).artist, " (Date not set)");
}

TEST(TourHeading, ATourIsCompletedTheDayAfterItsEnd) {
    const auto endsOn = [](std::optional<DateTime> end) {
        Tour tour;
        tour.endDate = end;
        return isCompleted(tour, today);
    };
    EXPECT_TRUE(endsOn(DateTime(today.addDays(-1))));
    EXPECT_FALSE(endsOn(DateTime(today)));
    EXPECT_FALSE(endsOn({}));
}

TEST(TourHeading, SaysWhyATourCannotBeEdited) {
    EXPECT_EQ(editAccess(true, true), (EditAccess{false, "Cannot edit when offline"}));
    EXPECT_EQ(editAccess(false, true), (EditAccess{false, "Cannot edit in read-only mode"}));
    EXPECT_TRUE(editAccess(false, false).isAllowed);
}

} // namespace
