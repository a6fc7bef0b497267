#include "features/tours/data/tour_files.h"

#include "core/platform/json_file.h"
#include "features/tours/domain/invoice.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/saved_document.h"
#include "features/tours/domain/show_schedule.h"
#include "features/tours/domain/tour_edit.h"
#include "support/two_machines.h"

namespace {

class TourFilesTest : public testing::Test {
protected:
    TourFilesTest() {
        files.write({.name = "North",
                     .startDate = DateTime(QDate(2026, 5, 1)),
                     .endDate = DateTime(QDate(2026, 5, 2)),
                     .invoices = {shared(Invoice{.invoiceNumber = "7"})},
                     .documents = {shared(SavedDocument{.id = 3})},
                     .tourPlans = {shared(TourPlan{.itinerary = {day(1), day(2)}})}});
    }
    static Shared<ItineraryItem> day(int date) {
        return shared(ItineraryItem{.date = DateTime(QDate(2026, 5, date)), .activity = "Show Day"});
    }
    static QString showsOf(const Tour &tour) {
        QString text = QString::number(tour.endDate->date().day()) + ":";
        for (const auto &item : tour.tourPlans.last()->itinerary) text += item->activity.first(1);
        return text;
    }
    void put(const QString &name, const QByteArray &content) { writeFileAtomically(files.path(name), content); }

    const QTemporaryDir disk;
    const TourFiles files{disk.path()};
};

} // namespace

TEST_F(TourFilesTest, ARefusedChangeOfDatesLeavesThePlanAsItWas) {
    const Tour moved = withEdit(*files.read().tour, {{"startDate", "2026-05-02"}, {"endDate", "2026-05-03"}});
    ASSERT_EQ(showsOf(moved), "3:SD");
    for (int left = 0; left < 3; ++left) {
        bool isTold = false;
        try {
            const FullDisk full(left);
            files.write(moved);
        } catch (const FileError &) {
            isTold = true;
        }
        EXPECT_EQ(showsOf(*files.read().tour), isTold ? "2:SS" : "3:SD") << left;
    }
}

TEST_F(TourFilesTest, DamagedListsAreReadFromTheTour) {
    for (const QByteArray damaged : {"", "[{\"a", "{}"}) {
        for (const char *name : {"tourPlans.json", "documents.json", "invoices.json"}) put(name, damaged);
        const auto found = files.read();
        EXPECT_TRUE(found.lostLists.isEmpty());
        EXPECT_EQ(found.tour->invoices.size() + found.tour->documents.size() + found.tour->tourPlans.size(), 3);
    }
    files.write(*files.read().tour);
    EXPECT_EQ(JsonFile::read(files.path("invoices.json")).content.list().size(), 1);
    EXPECT_EQ(QDir(disk.path()).entryList({"invoices.json.damaged*"}).size(), 0) << "it was a list of another kind";
}

TEST_F(TourFilesTest, AListThatAnotherProgramHasWrittenCounts) {
    put("invoices.json", R"([{"invoiceNumber":"7"},{"invoiceNumber":"8"}])");
    EXPECT_EQ(files.read().tour->invoices.size(), 2);
    put("invoices.json", "[]");
    EXPECT_TRUE(files.read().tour->invoices.isEmpty());
}

TEST_F(TourFilesTest, AListThatIsChangedByHandCounts) {
    QFile invoices(files.path("invoices.json"));
    ASSERT_TRUE(invoices.open(QIODevice::ReadWrite));
    const QByteArray changed = invoices.readAll().replace("\"7\"", "\"8\"");
    ASSERT_TRUE(invoices.seek(0) && invoices.write(changed) == changed.size());
    invoices.close();
    const auto found = files.read();
    EXPECT_TRUE(found.isEdited);
    EXPECT_EQ(found.tour->invoices[0]->invoiceNumber, "8");
}

// A cloud drive brings one file after the other: some are still of an earlier state, or of another computer's.
TEST_F(TourFilesTest, ListsOfAnotherStateOfTheTourDontCount) {
    const auto withInvoices = [](Tour tour, const QStringList &numbers) {
        tour.invoices.clear();
        for (const QString &number : numbers) tour.invoices << shared(Invoice{.invoiceNumber = number});
        return tour;
    };
    const Tour first = *files.read().tour;
    for (const QStringList &there : {QStringList(), {"7", "8"}, {"8"}}) {
        files.write(withInvoices(first, there));
        QFile list(files.path("invoices.json"));
        ASSERT_TRUE(list.open(QIODevice::ReadOnly));
        const QByteArray brought = list.readAll();
        for (const QString next : {"9", "10", "11"}) files.write(withInvoices(first, {"7", next}));
        put("invoices.json", brought);
        const auto found = files.read();
        EXPECT_FALSE(found.isEdited);
        ASSERT_EQ(found.tour->invoices.size(), 2);
        EXPECT_EQ(found.tour->invoices[1]->invoiceNumber, "11");
    }
}

TEST_F(TourFilesTest, WhatCanBeTakenOverCanBeReadBack) {
    const QByteArray deep = QByteArray(490, '[') + QByteArray(490, ']');
    const auto answers = Json::parse(deep);
    ASSERT_TRUE(answers);
    const auto show = shared(ShowSchedule{.venueSubmission = JsonObject{{"odd", *answers}}});
    Tour tour = *files.read().tour;
    tour.savedVenues = {shared(Venue{.venueName = "Blue Room", .confirmedSchedule = show})};
    files.write(tour);
    const auto found = files.read().tour;
    ASSERT_TRUE(found);
    EXPECT_EQ(found->savedVenues.size(), 1);
}

TEST_F(TourFilesTest, APlanWithoutACreationTimeGetsTheSameEachTime) {
    put("tourPlans.json", R"([{"rationale":"a"},{"rationale":"b"}])");
    const auto plans = files.read().tour->tourPlans, again = files.read().tour->tourPlans;
    ASSERT_EQ(plans.size(), 2);
    EXPECT_EQ(*plans[0], *again[0]);
    EXPECT_NE(plans[0]->createdAt, plans[1]->createdAt);
}
