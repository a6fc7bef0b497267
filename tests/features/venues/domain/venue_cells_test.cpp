#include "features/venues/domain/venue_cells.h"

#include "features/tours/domain/venue.h"

#include <gtest/gtest.h>

namespace {

const Venue plain{.venueName = "Hall", .location = "Leeds, UK", .venueId = "7"};

Venue with(const std::function<void(Venue &)> &edit) {
    Venue venue = plain;
    edit(venue);
    return venue;
}

TEST(VenueCellsTest, SaysWhatIsKnownAndWhatCanBeLookedUp) {
    const QSet<QString> it{"id-7"};
    const auto at = [](const QString &latitude, const QString &longitude) {
        return with([&](Venue &venue) { venue.latitude = latitude, venue.longitude = longitude; });
    };
    const auto holding = [](const QString &people, bool isSure = true) {
        return with([&](Venue &venue) { venue.capacity = people, venue.isCapacityConfident = isSure; });
    };
    const struct {
        VenueColumn column;
        Venue venue;
        VenueMarks marks;
        VenueCell::Kind kind;
        QString text;
    } cases[]{
        {VenueColumn::Saved, plain, {}, VenueCell::Tick, "Save tour"},
        {VenueColumn::Saved, plain, {.saved = it}, VenueCell::Tick, "Remove from tour"},
        {VenueColumn::Saved, plain, {.saved = it, .beingSaved = it}, VenueCell::Busy, "Saving"},
        {VenueColumn::Type, with([](Venue &venue) { venue.venueType = " N/A "; }), {}, VenueCell::Text, "Unknown"},
        {VenueColumn::Type,
         with([](Venue &venue) { venue.venueType = "Irish Pub"; }),
         {},
         VenueCell::Text,
         "Bar / Pub"},
        {VenueColumn::Score, with([](Venue &venue) { venue.relativeScore = 79.6; }), {}, VenueCell::Text, "79"},
        {VenueColumn::Score, plain, {}, VenueCell::Text, "-"},
        {VenueColumn::Coordinates, plain, {}, VenueCell::Button, "Get Location"},
        {VenueColumn::Coordinates, at("Error", "Error"), {}, VenueCell::Button, "Get Location"},
        {VenueColumn::Coordinates, at("N/A", "N/A"), {}, VenueCell::Failure, "Not Found"},
        {VenueColumn::Coordinates, at("53.8", "-1.5"), {}, VenueCell::Mark, "Lat: 53.8, Lng: -1.5"},
        {VenueColumn::Coordinates, plain, {.beingPlaced = it}, VenueCell::Busy, "Looking for the place"},
        {VenueColumn::Capacity, holding("not provided"), {}, VenueCell::Button, "Get Capacity"},
        {VenueColumn::Capacity, holding("N/A"), {.withoutCapacity = it}, VenueCell::Failure, "Not Found"},
        {VenueColumn::Capacity, holding("350"), {.withoutCapacity = it}, VenueCell::Text, "350"},
        {VenueColumn::Capacity, holding("350", false), {}, VenueCell::Estimate, "350"},
    };
    for (const auto &each : cases) {
        const VenueCell cell = cellOf(each.venue, each.column, each.marks);
        EXPECT_EQ(cell.kind, each.kind) << int(each.column) << " " << each.text.toStdString();
        EXPECT_EQ(cell.text, each.text);
    }
}

TEST(VenueCellsTest, AFestivalDuringTheTourStandsOut) {
    const Tour tour{.startDate = DateTime(QDate(2026, 3, 1)), .endDate = DateTime(QDate(2026, 3, 31))};
    const auto on = [](const QDate &date) {
        return with([&](Venue &venue) {
            venue.isFestival = true;
            venue.festivalName = "Tides";
            venue.festivalDate = DateTime(date);
        });
    };
    EXPECT_TRUE(isFestivalDuring(tour, on({2026, 3, 1})));
    EXPECT_TRUE(isFestivalDuring(tour, on({2026, 3, 31})));
    EXPECT_FALSE(isFestivalDuring(tour, on({2026, 2, 28})));
    EXPECT_FALSE(isFestivalDuring({}, on({2026, 3, 1})));
    EXPECT_EQ(festivalLines(on({2026, 3, 1})), QStringList({"Festival: Tides", "Date: 2026-03-01"}));
}

} // namespace
