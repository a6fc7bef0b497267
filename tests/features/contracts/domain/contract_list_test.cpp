#include "features/contracts/domain/contract_list.h"

#include "features/itinerary/sample_itinerary.h"
#include "features/tours/domain/saved_document.h"

#include <gtest/gtest.h>

namespace {

struct Case {
    const char *what;
    QList<int> nights; // that the Hall has by now, in March
    std::pair<const char *, const char *> field;
    const char *text;
    const char *caution = "";
};

const std::pair<const char *, const char *> third{"PERFORMANCE_DATE", "2026-03-03"};
const char *const former = "Written for a former date: Hall.";

const Case cases[] = {
    {"nothing changed", {3}, third, "Made on January 5, 2026. They play on March 3, 2026. Due on March 20."},
    {"in legal words", {3}, third, "This 5th day of January, 2026, for the 3rd day of March, 2026"},
    {"in French", {3}, third, "Le 3 mars 2026, payable le 20 avril"},
    {"with a short year", {3}, third, "They play on 3/3/26, the tour ends on March 31, '26"},
    {"formatted", {3}, third, "<p>Made on January 5, for March&nbsp;<b>3</b></p>"},
    {"for the first of two nights", {3, 4}, third, "They play on March 3."},
    {"for the second one", {3, 4}, {"SHOW_DATE", "March 4, 2026"}, "They play on March 4."},
    {"for both", {3, 4}, {"VENUE_NAME_AND_DATE", "Hall, March 3, 2026 and March 4, 2026"}, "On March 3 and March 4."},
    {"a rider", {3}, {"VENUE_NAME", "Hall"}, "Technical rider of 12.01.2026 for the Hall"},
    {"from a certain day on", {3}, {"EFFECTIVE_DATE", "2026-01-09"}, "In force from January 9, 2026"},
    {"on which it was made", {3}, {"DATE", "2026-01-05"}, "Leeds, January 5, 2026"},
    {"a form without a date", {3}, third, "The fee is 500, due on the night."},
    {"moved, and corrected", {10}, third, "They play on March 10, 2026, not on March 3."},
    {"moved by a day", {4}, third, "Made on January 5, 2026. They play on March 3, 2026.", former},
    {"postponed by three weeks", {24}, third, "For the 3rd day of March, 2026. Due on March 30.", former},
    {"moved, corrected and moved again", {11}, third, "They play on March 6, 2026.", former},
    {"moved, and its date taken out", {11}, third, "They play for 500.", ""},
    {"in German", {24}, {"SHOW_DATE", "March 3, 2026"}, "Auftritt am 3. März 2026", former},
    {"one of two nights was moved",
     {3, 6},
     {"SHOW_DATE", "March 3, 2026 and March 4, 2026"},
     "They play on March 3 and March 4.",
     former},
    {"given up", {}, third, "They play on March 3, 2026.", "No longer in the itinerary: Hall."},
    {"with gaps", {3}, third, "On March 3 for [FEE]", "Still to be filled in: [FEE] in \"Deal\" for Hall."},
};

Tour tourWith(const QList<int> &nights) {
    ItineraryDays days{show(1, "Club", "York")};
    for (const int night : nights) days << show(night, "Hall", "Leeds");
    Tour tour = sampleTour(days);
    if (nights.isEmpty()) tour.savedVenues << shared(Venue{.venueName = "Hall", .location = "Leeds"});
    return tour;
}

QString cautionsAbout(const SavedDocument &contract, const Tour &tour) {
    return contractCautions({contractEntry(contract)}, withNewContract(tour, contract)).join('|');
}

TEST(ContractList, OnlyContractsForAFormerDateAreNamedBeforeTheyAreMailed) {
    for (const Case &each : cases) {
        const SavedDocument contract{.id = 1,
                                     .documentName = "Deal",
                                     .createdAt = DateTime(QDate(2026, 1, 5)),
                                     .content = each.text,
                                     .formData = {{each.field.first, each.field.second}},
                                     .clientId = "Hall-Leeds",
                                     .clientName = "Hall",
                                     .clientType = "venue"};
        EXPECT_EQ(cautionsAbout(contract, tourWith(each.nights)), each.caution) << each.what;
        EXPECT_EQ(cautionsAbout(contract, Tour()), QString(each.caution).startsWith("Still") ? each.caution : "")
            << each.what << ", and nothing is planned";
    }
}

TEST(ContractList, AVenueWithAnotherNameIsStillInTheItinerary) {
    Tour tour = tourWith({3});
    Venue renamed = *tour.savedVenues.last();
    renamed.venueId = "7";
    tour.savedVenues.last() = shared(renamed);
    SavedDocument contract{.id = 1, .clientId = "id-7", .clientName = "Old Hall", .clientType = "venue"};
    EXPECT_EQ(cautionsAbout(contract, tour), "");
    contract.clientId = "id-8";
    EXPECT_EQ(cautionsAbout(contract, tour), "No longer in the itinerary: Old Hall.");
}

} // namespace
