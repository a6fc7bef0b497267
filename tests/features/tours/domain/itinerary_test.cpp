#include "features/tours/domain/itinerary.h"

#include "support/stored_records.h"

TEST(Itinerary, KeepsItsStoredForm) {
    expectUnchanged<TourPlan>(
        R"({"rationale":"North first","itinerary":[{"day":1,"date":"2026-03-01T00:00:00.000","activity":"Show Day",)"
        R"("venueName":"Blue Room","locationName":"Leeds","summary":"","confirmed":true,"notes":"","agreedPrice":250.0,)"
        R"("taxes":null,"isTaxInclusive":false,"pricingDescription":null,"publicDescription":null}],)"
        R"("createdAt":"2026-01-05T10:00:00.123456"})");
}

TEST(Itinerary, ReadsOlderDays) {
    expectRewritten<ItineraryItem>({
        {R"({"details":"Drive"})", R"({"day":0,"summary":"Drive","details":null})"},
        {R"({"details":"Drive","summary":""})", R"({"summary":""})"},
        {R"({"agreedPrice":250})", R"({"agreedPrice":250.0})"},
    });
    expectRewritten<TourPlan>({{R"({"itinerary":null,"rationale":null})", R"({"itinerary":[],"rationale":""})"}});
}

TEST(Itinerary, OneDayThatCannotBeReadFailsThePlan) {
    expectRefused<TourPlan>({
        R"({"itinerary":[{},{"day":3.0}]})",
        R"({"itinerary":[{"day":"3"}]})",
        R"({"itinerary":[{"date":"soon"}]})",
        R"({"itinerary":[{"confirmed":"true"}]})",
        R"({"itinerary":[{"agreedPrice":"250"}]})",
        R"({"itinerary":{"first":{}}})",
    });
}

TEST(Itinerary, TheLastPlanIsInUseWheneverItWasMade) {
    const auto later = shared(TourPlan{.createdAt = DateTime(QDate(2026, 2, 1))});
    const auto earlier = shared(TourPlan{.createdAt = DateTime(QDate(2026, 1, 1))});
    EXPECT_EQ(currentPlan({later, earlier}), earlier);
    EXPECT_EQ(currentPlan({}), nullptr);
}
