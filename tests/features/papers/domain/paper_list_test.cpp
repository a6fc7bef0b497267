#include "features/papers/domain/paper_list.h"

#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/venue.h"

#include <gtest/gtest.h>

namespace {

PaperEntry entry(const QString &title, const QString &client, const QStringList &filters, double amount = 0) {
    return {.title = title, .client = client, .clientType = "venue", .filters = filters, .amount = amount};
}

const PaperEntries papers{entry("INV-4", "barn", {"paid"}, 20.5), entry("INV-3", "Hall", {"issued"}),
                          entry("INV-2", "", {"issued", "paid"}), entry("INV-1", "barn", {"issued"}, 100)};

QString listed(const QString &filter, const QString &search) {
    QStringList groups;
    for (const PaperGroup &group : groupsOf(papers, filter, search)) {
        QStringList titles;
        for (const PaperEntry &paper : group.papers) titles << paper.title.right(1);
        groups << group.client + ":" + titles.join("");
    }
    return groups.join(' ');
}

TEST(PaperList, GroupsWhatPassesByClient) {
    EXPECT_EQ(listed("all", ""), "Hall:3 Manual Entry:2 barn:41") << "capitals come first";
    EXPECT_EQ(listed("paid", ""), "Manual Entry:2 barn:4");
    EXPECT_EQ(listed("issued", " BARN "), "barn:1");
    EXPECT_EQ(listed("all", "inv-3"), "Hall:3");
    EXPECT_EQ(listed("signed", ""), "");
}

TEST(PaperList, HeadingsTellTheNumberOrTheSum) {
    const auto groups = groupsOf(papers, "all", "");
    EXPECT_EQ(headingOf(groups[0], DocumentKind::contract), (GroupHeading{"Hall", "1 document"}));
    EXPECT_EQ(headingOf(groups[2], DocumentKind::contract), (GroupHeading{"barn", "2 documents"}));
    EXPECT_EQ(headingOf(groups[2], DocumentKind::invoice), (GroupHeading{"barn (2)", "$120.50"}));
}

TEST(PaperList, WhoseShowFellThroughIsNamed) {
    const auto told = [](const QStringList &venues) {
        TourPlan plan;
        for (const QString &venue : venues) plan.itinerary << shared(ItineraryItem{.venueName = venue});
        return tellUnplanned(papers, {.tourPlans = {shared(plan)}});
    };
    EXPECT_EQ(told({"BARN", "Club", ""}), "No longer in the itinerary: Hall.");
    EXPECT_EQ(told({"Barn", "Hall", ""}), "");
    EXPECT_EQ(told({}), "") << "nothing is planned";
}

TEST(PaperList, AHallOfTheSameNameInAnotherTownDoesNotPlanThatOfThePaper) {
    Tour tour{.savedVenues = {shared(Venue{.venueName = "Kulturzentrum", .location = "Bonn"}),
                              shared(Venue{.venueName = "Kulturzentrum", .location = "Kiel, Germany"})}};
    const auto planIn = [](const char *town) {
        const ItineraryItem show{.activity = showDay, .venueName = "Kulturzentrum", .locationName = town};
        return shared(TourPlan{.itinerary = {shared(show)}});
    };
    const PaperEntries papers{
        {.key = {.client = "Kulturzentrum-Bonn"}, .client = "Kulturzentrum", .clientType = "venue"}};
    tour.tourPlans = {planIn("Kiel")};
    EXPECT_EQ(tellUnplanned(papers, tour), "No longer in the itinerary: Kulturzentrum.");
    for (const char *town : {"Bonn, Germany", ""}) { // which may be unknown
        tour.tourPlans = {planIn(town)};
        EXPECT_EQ(tellUnplanned(papers, tour), "") << town;
    }
}

TEST(PaperList, ThePagesDifferInWhatStaysBesideTheCreator) {
    const auto parts = [](DocumentKind kind, PapersPageState state) {
        state.hasPapers = state.hasMailable = true;
        const PapersPageParts parts = partsOf(state, kind);
        QString told;
        if (parts.figures) told += 'F';
        if (parts.mailAll) told += 'M';
        if (parts.newPaper) told += 'N';
        if (parts.creator) told += 'C';
        if (parts.list) told += 'L';
        return told;
    };
    for (const auto kind : {DocumentKind::contract, DocumentKind::invoice}) {
        EXPECT_EQ(parts(kind, {}), "FMNL");
        EXPECT_EQ(parts(kind, {.isReadOnly = true}), "FL");
        EXPECT_EQ(partsOf({}, kind), (PapersPageParts{.list = true}));
    }
    EXPECT_EQ(parts(DocumentKind::contract, {.isCreatorOpen = true}), "FMC");
    EXPECT_EQ(parts(DocumentKind::invoice, {.isCreatorOpen = true}), "MC");
    EXPECT_EQ(parts(DocumentKind::contract, {.view = 2}), "FM");
    EXPECT_EQ(parts(DocumentKind::invoice, {.view = 2}), "F");
}

} // namespace
