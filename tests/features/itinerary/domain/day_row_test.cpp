#include "features/itinerary/domain/day_row.h"
#include "features/tours/domain/invoice.h"
#include "features/tours/domain/saved_document.h"

#include "features/itinerary/sample_itinerary.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/press_release.h"
#include "features/tours/domain/venue.h"

#include <gtest/gtest.h>

namespace {

QString title(const Shared<ItineraryItem> &before, const Shared<ItineraryItem> &day) {
    return dayRows(sampleTour({before, day}), DateFormat()).last().title.join('|');
}

TEST(DayRow, TitlesNameVenueAndPlaceOrTheRoad) {
    const auto berlin = day(1, dayOff, "Berlin, Germany");
    EXPECT_EQ(title(berlin, show(2, "Hall", "Leeds, UK")), "Hall, Leeds, UK");
    EXPECT_EQ(title(berlin, day(2, dayOff, "Paris")), "Paris");
    EXPECT_EQ(title(berlin, day(2, travelDay, "Hamburg, germany")), "Berlin - Hamburg, Germany");
    EXPECT_EQ(title(berlin, day(2, travelDay, "Paris, France")), "Berlin, Germany - Paris, France");
    EXPECT_EQ(title(berlin, day(2, travelDay, "Berlin, Germany")), "Berlin, Germany");
    EXPECT_EQ(title(berlin, day(2, travelDay)), "") << "nobody knows yet where to";
    EXPECT_EQ(title(show(1, "Hall", ""), day(2, travelDay, "York")), "Hall - York");
    EXPECT_EQ(title(berlin, day(2, promoDay, "Oslo -> Bergen->Voss")), "Oslo|Bergen|Voss");
}

TEST(DayRow, ContactIsKnownByPlaceElseByNameButChangedOnlyWhereSaved) {
    Tour tour = sampleTour({show(1, "Hall", "Leeds"), show(2, "Hall", "York"), show(3, "club ", "Hull")});
    tour.savedVenues = {shared(Venue{.venueName = "Hall", .location = "Leeds", .contacted = true})};
    tour.discoveredVenues = {shared(Venue{.venueName = "Club", .location = "Hull", .contacted = true})};
    const QList<DayRow> rows = dayRows(tour, DateFormat());
    EXPECT_EQ(rows[0].contact, (ContactState{true, "Hall-Leeds"}));
    EXPECT_EQ(rows[1].contact, (ContactState{true, ""}));
    EXPECT_EQ(rows[2].contact, (ContactState{true, ""}));
    EXPECT_EQ(allShows(rows), (AllShows{false, true}));
    EXPECT_EQ(allShows({}), AllShows());

    EXPECT_EQ(dayActions(rows[0], false), (QList{DayAction::Inquire, DayAction::Replace, DayAction::Messages}));
    EXPECT_EQ(dayActions(rows[1], false), (QList{DayAction::Inquire, DayAction::Replace}));
    EXPECT_EQ(dayActions(rows[0], true), QList{DayAction::Messages});
}

TEST(DayRow, PapersAreThoseOfTheVenue) {
    Tour tour = sampleTour({show(1, "Hall", "Leeds"), show(2, "", "York"), day(3, dayOff)});
    tour.documents = {shared(SavedDocument{.id = 1, .clientId = "Hall-Leeds", .issuedStatus = "issued"}),
                      shared(SavedDocument{.id = 2, .clientName = " HALL ", .issuedStatus = "executed"}),
                      shared(SavedDocument{.id = 3, .clientName = ""})};
    tour.invoices = {shared(Invoice{.invoiceNumber = "7", .toName = "Hall", .issuedStatus = "Issued"})};
    tour.savedPressReleases = {shared(SavedPressRelease{.id = 5, .title = "Live at the hall!"}),
                               shared(SavedPressRelease{.id = 4, .clientId = "Hall-Leeds"})};
    const QList<DayRow> rows = dayRows(tour, DateFormat());
    QStringList told;
    for (const ShowPaper &paper : rows[0].papers) told << paper.name + " " + paper.key.id + " " + paper.statusText;
    EXPECT_EQ(told, QStringList({"Contract 2 Signed", "Invoice 7 Issued", "Press Release 5 Not Issued"}));
    EXPECT_TRUE(rows[1].papers.isEmpty()) << "a show without a venue's name has none by name";
    EXPECT_TRUE(rows[2].papers.isEmpty());
}

} // namespace
