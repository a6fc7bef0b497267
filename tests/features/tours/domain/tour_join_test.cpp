#include "features/tours/domain/tour_join.h"

#include <gtest/gtest.h>

namespace {

JsonObject tour(const char *json) {
    const auto parsed = Json::parse(json);
    EXPECT_TRUE(parsed) << json;
    return parsed.value_or(Json()).map();
}

struct Case {
    const char *what, *kept, *mine, *theirs, *joined;
};

const Case cases[] = {
    {"each side changed another field", R"({"name":"A","startCity":"Rome","endCity":"Oslo"})",
     R"({"name":"B","startCity":"Rome","endCity":"Oslo"})", R"({"name":"A","startCity":"Rome","endCity":"Kiel"})",
     R"({"name":"B","startCity":"Rome","endCity":"Kiel"})"},
    {"both changed one field: this machine's goes up", R"({"name":"A"})", R"({"name":"B"})", R"({"name":"C"})",
     R"({"name":"B"})"},
    {"no value and an empty text are one", R"({"bookingAgent":""})", R"({"bookingAgent":null})",
     R"({"bookingAgent":"Ann"})", R"({"bookingAgent":"Ann"})"},
    {"dates belong together", R"({"startDate":"1","endDate":"5","ruleDays":[]})",
     R"({"startDate":"2","endDate":"5","ruleDays":[]})", R"({"startDate":"1","endDate":"9","ruleDays":[]})",
     R"({"startDate":"2","endDate":"5","ruleDays":[]})"},
    {"the web service decides who owns the tour", R"({"ownerId":"1"})", R"({"ownerId":"1"})", R"({"ownerId":"2"})",
     R"({"ownerId":"2"})"},

    {"a reminder removed here, untouched there, is gone; one changed there stays",
     R"({"reminders":[{"id":"a","text":"1"},{"id":"b","text":"2"}]})", R"({"reminders":[]})",
     R"({"reminders":[{"id":"a","text":"1"},{"id":"b","text":"3"}]})", R"({"reminders":[{"id":"b","text":"3"}]})"},
    {"new ones of both sides, each beside its neighbour", R"({"savedPressReleases":[{"id":5}]})",
     R"({"savedPressReleases":[{"id":7},{"id":5}]})", R"({"savedPressReleases":[{"id":6},{"id":5}]})",
     R"({"savedPressReleases":[{"id":7},{"id":6},{"id":5}]})"},
    {"a list in which an identity is 0 is one value", R"({"savedPressReleases":[{"id":0,"title":"x"}]})",
     R"({"savedPressReleases":[{"id":0,"title":"y"}]})", R"({"savedPressReleases":[{"id":0,"title":"x"},{"id":4}]})",
     R"({"savedPressReleases":[{"id":0,"title":"y"}]})"},
    {"settings are found by title, whatever their id", R"({"notes":[]})",
     R"({"notes":[{"id":"1","title":"Wizard Countries","content":"Italy"}]})",
     R"({"notes":[{"id":"2","title":"Wizard Countries","content":"Spain"}]})",
     R"({"notes":[{"id":"1","title":"Wizard Countries","content":"Italy"}]})"},
    {"two new invoices under one number are both kept", R"({"invoices":[]})",
     R"({"invoices":[{"invoiceNumber":"7","toName":"Ann"}]})", R"({"invoices":[{"invoiceNumber":"7","toName":"Bob"}]})",
     R"({"invoices":[{"invoiceNumber":"7","toName":"Ann"},{"invoiceNumber":"7","toName":"Bob"}]})"},
    {"paid there, a note added here",
     R"({"invoices":[{"invoiceNumber":"7","notes":"","paid":false,"issuedStatus":"issued"}]})",
     R"({"invoices":[{"invoiceNumber":"7","notes":"Thanks","paid":false,"issuedStatus":"issued"}]})",
     R"({"invoices":[{"invoiceNumber":"7","notes":"","paid":true,"issuedStatus":"paid"}]})",
     R"({"invoices":[{"invoiceNumber":"7","notes":"Thanks","paid":true,"issuedStatus":"paid"}]})"},
    {"a document signed there keeps this machine's file",
     R"({"documents":[{"id":1,"isSigned":false,"uploadedFilePath":"/there/a.pdf"}]})",
     R"({"documents":[{"id":1,"isSigned":false,"uploadedFilePath":"/here/a.pdf"}]})",
     R"({"documents":[{"id":1,"isSigned":true,"uploadedFilePath":"/there/a.pdf"}]})",
     R"({"documents":[{"id":1,"isSigned":true,"uploadedFilePath":"/here/a.pdf"}]})"},

    {"days that agree in date, venue and place are joined singly",
     R"({"tourPlan":[{"createdAt":"2026-01-01","itinerary":[{"date":"1","notes":"","confirmed":false},{"date":"2","notes":"","confirmed":false}]}]})",
     R"({"tourPlan":[{"createdAt":"2026-01-01","itinerary":[{"date":"1","notes":"early","confirmed":false},{"date":"2","notes":"","confirmed":false}]}]})",
     R"({"tourPlan":[{"createdAt":"2026-01-01","itinerary":[{"date":"1","notes":"","confirmed":false},{"date":"2","notes":"","confirmed":true}]}]})",
     R"({"tourPlan":[{"createdAt":"2026-01-01","itinerary":[{"date":"1","notes":"early","confirmed":false},{"date":"2","notes":"","confirmed":true}]}]})"},
    {"once a day was moved, the plan is one value",
     R"({"tourPlan":[{"createdAt":"2026-01-01","itinerary":[{"date":"1","notes":""}]}]})",
     R"({"tourPlan":[{"createdAt":"2026-01-01","itinerary":[{"date":"1","notes":"early"}]}]})",
     R"({"tourPlan":[{"createdAt":"2026-01-01","itinerary":[{"date":"2","notes":""}]}]})",
     R"({"tourPlan":[{"createdAt":"2026-01-01","itinerary":[{"date":"1","notes":"early"}]}]})"},
    {"an older plan added there does not displace the one in use here", R"({"tourPlan":[{"createdAt":"2026-01-01"}]})",
     R"({"tourPlan":[{"createdAt":"2026-01-01"},{"createdAt":"2026-03-01"}]})",
     R"({"tourPlan":[{"createdAt":"2026-01-01"},{"createdAt":"2026-02-01"}]})",
     R"({"tourPlan":[{"createdAt":"2026-01-01"},{"createdAt":"2026-02-01"},{"createdAt":"2026-03-01"}]})"},
    {"an archived plan taken up again there is in use here",
     R"({"tourPlan":[{"createdAt":"2026-01-01"},{"createdAt":"2026-02-01"}]})",
     R"({"tourPlan":[{"createdAt":"2026-01-01"},{"createdAt":"2026-02-01"}]})",
     R"({"tourPlan":[{"createdAt":"2026-02-01"},{"createdAt":"2026-01-01"}]})",
     R"({"tourPlan":[{"createdAt":"2026-02-01"},{"createdAt":"2026-01-01"}]})"},

    {"the venue's answers win over a change here",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"status":"pending_venue","notes":"","venueSubmission":null}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"status":"draft","notes":"Ask Jo","venueSubmission":null}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"status":"venue_submitted","notes":"","venueSubmission":{"doorsTime":"19:00"}}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"status":"venue_submitted","notes":"Ask Jo","venueSubmission":{"doorsTime":"19:00"}}}]})"},
    {"answers accepted here stay accepted",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"status":"venue_submitted","venueSubmission":{"doorsTime":"19:00"}}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"status":"confirmed","venueSubmission":null}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"status":"venue_submitted","venueSubmission":{"doorsTime":"19:00"}}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"status":"confirmed","venueSubmission":null}}]})"},
    {"a venue that got an id here is the same one",
     R"({"savedVenues":[{"venueId":"","venueName":"Blue Room","location":"Leeds","about":""}]})",
     R"({"savedVenues":[{"venueId":"12","venueName":"Blue Room","location":"Leeds","about":""}]})",
     R"({"savedVenues":[{"venueId":"","venueName":"blue room ","location":"Leeds","about":"Cosy"}]})",
     R"({"savedVenues":[{"venueId":"12","venueName":"blue room ","location":"Leeds","about":"Cosy"}]})"},
    {"a show taken back here, changed there, stays",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"notes":""}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":null}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"notes":"Stairs"}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"notes":"Stairs"}}]})"},
    {"among venues that cannot be told apart the answers still arrive",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"status":"pending_venue"}},{"venueId":"1"}]})",
     R"({"savedVenues":[{"venueId":"1","about":"x","confirmedSchedule":{"status":"pending_venue"}},{"venueId":"1"}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"status":"venue_submitted","venueSubmission":{"a":"b"}}}]})",
     R"({"savedVenues":[{"venueId":"1","about":"x","confirmedSchedule":{"status":"venue_submitted","venueSubmission":{"a":"b"}}},{"venueId":"1"}]})"},
    {"candidates of both sides but those saved since",
     R"({"savedVenues":[],"discoveredVenues":[{"venueName":"A"},{"venueName":"B"}]})",
     R"({"savedVenues":[{"venueName":"A"}],"discoveredVenues":[{"venueName":"B"}]})",
     R"({"savedVenues":[],"discoveredVenues":[{"venueName":"A"},{"venueName":"B","about":"x"},{"venueName":"C"}]})",
     R"({"savedVenues":[{"venueName":"A"}],"discoveredVenues":[{"venueName":"B","about":"x"},{"venueName":"C"}]})"},
};

} // namespace

TEST(TourJoin, JoinsWhatTwoSidesChanged) {
    for (const auto &c : cases) {
        const JsonObject joined = joinTours({tour(c.kept)}, tour(c.mine), tour(c.theirs));
        const JsonObject expected = tour(c.joined);
        for (const auto &member : expected)
            EXPECT_EQ(joined[member.key].toUtf8().toStdString(), member.value.toUtf8().toStdString()) << c.what;
    }
}

TEST(TourJoin, OneSidedChangesPassWhole) {
    for (const auto &c : cases) {
        const JsonObject kept = tour(c.kept), mine = tour(c.mine), theirs = tour(c.theirs);
        for (const auto &member : mine) {
            if (member.key == "discoveredVenues") continue; // never shrink
            EXPECT_TRUE(sameContent(joinTours({kept}, mine, kept)[member.key], member.value))
                << "only here: " << c.what;
            EXPECT_TRUE(sameContent(joinTours({kept}, kept, theirs)[member.key], theirs[member.key]) ||
                        member.key == "documents")
                << "only there: " << c.what;
        }
    }
}

TEST(TourJoin, KnowsWhetherWhatWasSentHasArrived) {
    const JsonObject before = tour(R"({"reminders":[]})"), sent = tour(R"({"reminders":[{"id":"a"}]})");
    const auto reminders = [](const CommonTour &common, const JsonObject &mine, const JsonObject &theirs) {
        return joinTours(common, mine, theirs)[u"reminders"].list().size();
    };
    EXPECT_EQ(reminders({before, sent}, before, sent), 0) << "arrived, and removed here since";
    EXPECT_EQ(reminders({before, sent}, sent, before), 1) << "it may never have arrived";
    EXPECT_EQ(reminders({before, sent, true}, sent, before), 1) << "overwritten by somebody who didn't know of it";
    EXPECT_EQ(reminders({sent}, sent, before), 0) << "removed there";
    const JsonObject a = tour(R"({"name":"A"})"), b = tour(R"({"name":"B"})"), c = tour(R"({"name":"C"})");
    EXPECT_EQ(joinTours({a, b, true}, b, c)[u"name"], Json("C")) << "changed there after it had arrived";
}
