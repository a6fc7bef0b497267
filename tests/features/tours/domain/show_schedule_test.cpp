#include "features/tours/domain/show_schedule.h"

#include "support/stored_records.h"

TEST(ShowSchedule, KeepsItsStoredForm) {
    expectUnchanged<ShowSchedule>(
        R"({"date":"2026-03-01T00:00:00.000","doorsTime":"19:00","supportTime":"","headlinerTime":"21:00","loadInTime":"",)"
        R"("soundcheckTime":"","curfewTime":"23:00","venueContactName":"Ann","venueContactPhone":null,)"
        R"("productionContactName":null,"productionContactPhone":null,"parkingInfo":"Yard","notes":null,)"
        R"("technicalNotes":null,"status":"venue_submitted","advanceToken":"t","venueSubmission":{"z":"1","a":"2"},)"
        R"("guestList":[{"id":"g","name":"Di","plusOnes":0,"notes":null}],)"
        R"("setlist":[{"id":"s","title":"One","duration":null,"notes":null}],"riderTechnical":["2 monitors"],)"
        R"("riderHospitality":["Tea"],)"
        R"("inputList":[{"id":"i","channelNumber":1,"instrument":"","artist":"","micOrDI":"","notes":null}],)"
        R"("stagePlotItems":[{"id":"p","type":"drum","x":0.5,"y":0.5,"rotation":0.0,"label":null,"channelNumber":null}],)"
        R"("crewSheet":[{"id":"c","name":"","role":"","callTime":null,"notes":null}],)"
        R"("pressCredentials":[{"id":"c","name":"","outlet":"","type":"both","notes":null}],)"
        R"("merchItems":[{"id":"m","name":"","price":"","stock":0,"notes":null}],)"
        R"("activeAdvanceTemplate":{"id":"t","name":"T","sections":[]},"advanceData":{"f":"x","a":"y"},)"
        R"("ticketLinks":[{"provider":"Box","url":""}]})");
}

TEST(ShowSchedule, OfAnEmptyMapIsANewDraft) {
    JsonObject map = ShowSchedule::fromMap(JsonObject()).toMap();
    const auto date = DateTime::parse(map[u"date"].toString());
    EXPECT_LT(DateTime::now() - date.value(), std::chrono::minutes(1));
    map.remove(u"date");
    EXPECT_EQ(Json(map).toUtf8(),
              R"({"doorsTime":"","supportTime":"","headlinerTime":"","loadInTime":"","soundcheckTime":"",)"
              R"("curfewTime":"","venueContactName":null,"venueContactPhone":null,"productionContactName":null,)"
              R"("productionContactPhone":null,"parkingInfo":null,"notes":null,"technicalNotes":null,"status":"draft",)"
              R"("advanceToken":null,"venueSubmission":null,"guestList":[],"setlist":[],"riderTechnical":[],)"
              R"("riderHospitality":[],"inputList":[],"stagePlotItems":[],"crewSheet":[],"pressCredentials":[],)"
              R"("merchItems":[],"ticketLinks":[]})");
}

TEST(ShowSchedule, TakesTheTextsAmongTheAnswersOfAVenue) {
    expectRewritten<ShowSchedule>({
        {R"({"venueSubmission":{"doorsTime":"19:00","a":1,"b":null}})", R"({"venueSubmission":{"doorsTime":"19:00"}})"},
        {R"({"riderTechnical":["a",2]})", R"({"riderTechnical":["a","2"]})"},
        {R"({"venueSubmission":[],"advanceData":[]})", R"({"venueSubmission":{},"advanceData":{}})"},
    });
}

TEST(ShowSchedule, RefusesWhatWouldBeLost) {
    expectRefused<ShowSchedule>({
        R"({"date":"soon"})",
        R"({"date":5})",
        R"({"doorsTime":19})",
        R"({"status":1})",
        R"({"venueSubmission":["19:00"]})",
        R"({"guestList":{"first":"Di"}})",
        R"({"guestList":["Di"]})",
        R"({"merchItems":[{"stock":"5"}]})",
        R"({"advanceData":{"f":1}})",
        R"({"activeAdvanceTemplate":"t"})",
    });
}
