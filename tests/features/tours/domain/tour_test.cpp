#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/media_outlet.h"
#include "features/tours/domain/press_release.h"
#include "features/tours/domain/removed_candidates.h"
#include "features/tours/domain/tour.h"
#include "features/tours/domain/tour_note.h"
#include "features/tours/domain/venue.h"

#include "support/stored_records.h"

namespace {

Tour read(const char *json) { return Tour::fromMap(Json::parse(json).value()); }

const char *const wholeTour =
    R"({"id":"tour_1760000000123","name":"Summer","artist":"The Owls","artistId":"a1","tourManager":null,)"
    R"("bookingAgent":"","startDate":"2026-03-01T00:00:00.000","endDate":null,)"
    R"("selectedDates":["2026-03-01T00:00:00.000","2026-03-02T00:00:00.000Z"],"selectionMode":"specific",)"
    R"("ruleDays":[1,5],"ruleFrequency":2,"color":"red","savedVenues":[],"discoveredVenues":[],"artistImageUrl":null,)"
    R"("artistGenre":"Folk","artistBio":null,)"
    R"("savedPressReleases":[{"id":5,"title":"T","content":"C","createdAt":"2026-01-05T10:00:00.000",)"
    R"("issuedStatus":"issued","clientId":null}],"savedMedia":[],"primaryArtistSlugs":["1-owls"],"similarArtistSlugs":[],)"
    R"("notes":[{"id":"n","title":"T","content":"C","createdAt":"2026-01-05T10:00:00.000"}],)"
    R"("reminders":[{"id":"r","text":"Call","dateTime":null,"isCompleted":true}],"mediaContactName":null,)"
    R"("mediaContactAddress":null,"mediaContactEmail":null,"mediaContactPhone":null,"mediaContactWebsite":null,)"
    R"("startCity":null,"endCity":"Leeds","invoices":[],"documents":[],"tourPlan":[],"isSummary":false,"ownerId":null,)"
    R"("createdAt":"2026-01-05T10:00:00.000"})";

} // namespace

TEST(Tour, KeepsItsStoredForm) { expectUnchanged<Tour>(wholeTour); }

TEST(Tour, GoesToTheWebServiceInItsForm) {
    EXPECT_EQ(
        Json(read(wholeTour).toJson()).toUtf8(),
        R"({"id":"tour_1760000000123","name":"Summer","artist":"The Owls","artistId":"a1","tourManager":"",)"
        R"("bookingAgent":"","startDate":"2026-03-01T00:00:00.000","endDate":null,)"
        R"("selectedDates":["2026-03-01T00:00:00.000","2026-03-02T00:00:00.000Z"],"selectionMode":"specific",)"
        R"("ruleDays":[1,5],"ruleFrequency":2,"color":"red","artistImageUrl":"","artistGenre":"Folk","artistBio":"",)"
        R"("mediaContactName":"","mediaContactAddress":"","mediaContactEmail":"","mediaContactPhone":"",)"
        R"("mediaContactWebsite":"","startCity":"","endCity":"Leeds","ownerId":"","primaryArtistSlugs":["1-owls"],)"
        R"("similarArtistSlugs":[],"savedVenues":[],"discovered_venues":[],)"
        R"("notes":[{"id":"n","title":"T","content":"C","createdAt":"2026-01-05T10:00:00.000"}],)"
        R"("reminders":[{"id":"r","text":"Call","dateTime":null,"isCompleted":true}],"saved_media":[],)"
        R"("saved_press_releases":[{"id":5,"title":"T","content":"C","createdAt":"2026-01-05T10:00:00.000",)"
        R"("issuedStatus":"issued","clientId":null}],"invoices":[],"documents":[],"tourPlan":[],"isSummary":false,)"
        R"("createdAt":"2026-01-05T10:00:00.000"})");
    EXPECT_EQ(Json(Tour().toJson()[u"createdAt"]).toUtf8(), "null");
}

// The list comes with the first candidate that is removed, and stays when it is empty again: others have to learn of it.
TEST(Tour, NamesRemovedCandidatesOnceThereWereSome) {
    const QString key = "removedCandidates";
    for (const char *untouched : {"{}", R"({"removedCandidates":null})", R"({"removedCandidates":""})"}) {
        const Tour tour = withCandidatesAllowed(read(untouched), {"Hall-Leeds"});
        EXPECT_FALSE(tour.toMap().contains(key)) << untouched;
        EXPECT_FALSE(tour.toJson().contains(key)) << untouched;
    }
    const Tour removed = withCandidatesRemoved(read(wholeTour), {"Hall-Leeds", "Barn-York"});
    const Tour emptied = withCandidatesAllowed(removed, {"Hall-Leeds", "Barn-York"});
    for (const auto &[tour, list] : {std::pair(removed, R"(["Barn-York","Hall-Leeds"])"), std::pair(emptied, "[]")}) {
        EXPECT_EQ(tour.toMap()[key].toUtf8(), list);
        EXPECT_EQ(tour.toJson()[key].toUtf8(), list);
        EXPECT_EQ(Tour::fromMap(tour.toMap()).removedCandidates, tour.removedCandidates);
    }
    EXPECT_EQ(removedCandidates(read(R"({"removedCandidates":"[\"Hall-Leeds\"]"})")), QSet<QString>{"Hall-Leeds"});
}

TEST(Tour, ReadsEachFieldByItsRule) {
    expectRewritten<Tour>({
        {"{}",
         R"({"id":"","color":"none","selectionMode":"range","ruleFrequency":1,"createdAt":null,"isSummary":true})"},
        {R"({"artistId":"","ownerId":"","tourManager":""})", R"({"artistId":null,"ownerId":null,"tourManager":""})"},
        {R"({"ruleDays":[1,"3","x",0,-2,9],"ruleFrequency":"2"})", R"({"ruleDays":[1,3,9],"ruleFrequency":2})"},
        {R"({"ruleFrequency":"two"})", R"({"ruleFrequency":1})"},
        {R"({"selectionMode":"Range"})", R"({"selectionMode":"range"})"},
        {R"({"selectionMode":"rule"})", R"({"selectionMode":"rule"})"},
        {R"({"selectedDates":["2026-03-01","soon"]})",
         R"({"selectionMode":"specific","selectedDates":["2026-03-01T00:00:00.000"]})"},
        {R"({"selectedDates":[]})", R"({"selectionMode":"range"})"},
        {R"({"selectedDates":"2026-03-01","primaryArtistSlugs":false,"invoices":{"a":1},"documents":""})",
         R"({"selectedDates":[],"primaryArtistSlugs":[],"invoices":[],"documents":[]})"},
    });
    expectRefused<Tour>({"[]"});
}

TEST(Tour, IsASummaryWhenItHasNoneOfItsContents) {
    const std::pair<const char *, bool> cases[] = {
        {R"({"name":"A","savedMedia":[]})", true},  {R"({"notes":null})", false},
        {R"({"saved_venues":[]})", false},          {R"({"tour_plans":[]})", false},
        {R"({"isSummary":false})", false},          {R"({"isSummary":"false"})", true},
        {R"({"isSummary":true,"notes":[]})", true},
    };
    for (const auto &[json, summary] : cases) EXPECT_EQ(read(json).isSummary, summary) << json;
}

TEST(Tour, KnowsWhenItWasMade) {
    const auto seconds = DateTime::utc(QDate(2025, 10, 9), QTime(8, 53, 20));
    const std::pair<const char *, std::optional<DateTime>> cases[] = {
        {R"({"id":"tour_1760000000"})", seconds},
        {R"({"id":"tour_1760000000000"})", seconds},
        {R"({"tour_id":"tour_1760000000"})", seconds},
        {R"({"id":"tour_abc"})", {}},
        {R"({"id":"tour_9999999999999999"})", {}},
        {R"({"id":"1760000000"})", {}},
        {R"({"id":"tour_1","date":"2026-03-01"})", DateTime(QDate(2026, 3, 1))},
        {R"({"createdAt":"soon","created_at":"2026-03-01"})", {}},
        {R"({"createdAt":"soon","created_at":"2026-03-01","id":"tour_1760000000"})", seconds},
    };
    for (const auto &[json, time] : cases) EXPECT_EQ(read(json).createdAt, time) << json;
}

TEST(Tour, ReadsListsStoredAsText) {
    expectRewritten<Tour>({
        {R"({"savedVenues":"[{\"venueName\":\"A\"}]"})", R"({"discoveredVenues":[]})"},
        {R"({"savedVenues":"","discovered_venues":"x","tourPlan":5})",
         R"({"savedVenues":[],"discoveredVenues":[],"tourPlan":[]})"},
    });
    EXPECT_EQ(read(R"({"savedVenues":"[{\"venueName\":\"A\"}]"})").savedVenues.first()->venueName, "A");
    EXPECT_EQ(read(R"({"saved_venues":["{\"venueName\":\"A\"}"]})").savedVenues.first()->venueName, "A");
    EXPECT_EQ(read(R"({"tour_plans":"[{\"rationale\":\"R\"}]"})").tourPlans.first()->rationale, "R");
    EXPECT_EQ(read(R"({"saved_media":"[{\"name\":\"Post\"}]"})").savedMedia.first()->name, "Post");
}

TEST(Tour, ReadsTheOneNoteAndTheOneReleaseOfOlderFiles) {
    const Tour tour = read(R"({"generalNotes":"N","pressRelease":"P","savedPressReleases":""})");
    ASSERT_EQ(tour.notes.size(), 1);
    EXPECT_EQ(tour.notes.first()->title, "General Notes");
    EXPECT_EQ(tour.notes.first()->content, "N");
    ASSERT_EQ(tour.savedPressReleases.size(), 1);
    EXPECT_EQ(tour.savedPressReleases.first()->title, "Imported Press Release");
    const QString made = tour.savedPressReleases.first()->createdAt.toIso();
    EXPECT_EQ(tour.savedPressReleases.first()->id, DateTime::parse(made + "Z")->instant().milliseconds());

    const Tour newer = read(R"({"generalNotes":"N","notes":[],"pressRelease":"P","savedPressReleases":"[]"})");
    EXPECT_TRUE(newer.notes.isEmpty());
    EXPECT_TRUE(newer.savedPressReleases.isEmpty());
}

// A wrong value inside one record takes neither that record nor the tour away.
TEST(Tour, KeepsTheRecordsThatItCannotRead) {
    const std::pair<const char *, const char *> lists[] = {
        {"savedVenues", R"([{"venueName":"A","confirmedSchedule":{"merchItems":[{"stock":"5"}]}},"{"])"},
        {"discoveredVenues", R"([7])"},
        {"savedPressReleases", R"([{"id":"5"}])"},
        {"savedMedia", R"([{"contactFirstName":1}])"},
        {"notes", R"(["x"])"},
        {"reminders", R"([null])"},
        {"invoices", R"([{"invoiceNumber":"7","paid":"true"}])"},
        {"documents", R"([{"id":1,"issuedStatus":3}])"},
        {"tourPlan", R"([{"itinerary":[{"day":"1"}]}])"},
    };
    JsonObject stored{{"id", "t"}};
    for (const auto &[key, list] : lists) stored.set(key, Json::parse(list).value());

    Tour tour = Tour::fromMap(stored);
    EXPECT_TRUE(tour.savedVenues.isEmpty());
    EXPECT_EQ(currentPlan(tour.tourPlans), nullptr);
    tour.notes.append(shared(TourNote{.title = "New"}));

    const JsonObject written = tour.toMap();
    EXPECT_EQ(written[u"notes"].list().size(), 2);
    for (const auto &[key, list] : lists)
        if (key != QString("notes")) EXPECT_EQ(written[QString(key)].toUtf8(), list) << key;
    EXPECT_EQ(tour.toJson()[u"discovered_venues"].toUtf8(), "[7]");
}

TEST(Tour, EqualityLooksAtEveryFieldAndAtTheSameRecords) {
    EXPECT_EQ(read(R"({"id":"1","startDate":"2026-03-01"})"), read(R"({"id":"1","startDate":"2026-03-01"})"));
    EXPECT_NE(read(R"({"startDate":"2026-03-01"})"), read(R"({"startDate":"2026-03-01T00:00Z"})"));
    EXPECT_NE(read(R"({"id":"1","tourManager":"Ann"})"), read(R"({"id":"1"})"));

    const Tour tour = read(wholeTour);
    EXPECT_NE(tour, read(wholeTour));
    Tour copy = tour;
    copy.notes = QList{tour.notes.first()};
    EXPECT_EQ(copy, tour);
    copy.notes = {shared(*tour.notes.first())};
    EXPECT_NE(copy, tour);
}

TEST(Tour, TellsItsDays) {
    const auto day = [](int month, int day) { return QDate(2026, month, day); };
    const std::pair<const char *, QList<QDate>> cases[] = {
        {R"({"startDate":"2026-03-28T20:00","endDate":"2026-03-30"})", {day(3, 28), day(3, 29), day(3, 30)}},
        {R"({"startDate":"2026-10-24","endDate":"2026-10-26"})", {day(10, 24), day(10, 25), day(10, 26)}},
        {R"({"startDate":"2026-03-28"})", {day(3, 28)}},
        {R"({"startDate":"2026-03-28","endDate":"2026-03-01"})", {}},
        {R"({"endDate":"2026-03-28"})", {}},
        {R"({"selectedDates":["2026-05-02","2026-05-01T18:00","2026-05-02T09:00"],"startDate":"2026-03-28"})",
         {day(5, 1), day(5, 2)}},
        {R"({"selectionMode":"rule","startDate":"2026-03-28"})", {}},
    };
    for (const auto &[json, days] : cases) EXPECT_EQ(tourDates(read(json)), days) << json;
    const Tour slip = read(R"({"startDate":"2026-05-01","endDate":"9999-05-03"})");
    EXPECT_EQ(slip.endDate->date().year(), 9999);
    EXPECT_EQ(tourDates(slip).last(), QDate(2036, 5, 1)) << "no day is made for a slip of the keyboard";
}

TEST(TourSortOrder, AnUnknownNameMeansByDateOfCreation) {
    EXPECT_EQ(tourSortOrderNamed("tourDate"), TourSortOrder::TourDate);
    EXPECT_EQ(tourSortOrderNamed("TourDate"), TourSortOrder::DateCreated);
}
