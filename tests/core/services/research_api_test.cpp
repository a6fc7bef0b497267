#include "core/services/research_api.h"

#include "core/errors/api_exception.h"
#include "core/services/venue_api.h"
#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_findings.h"
#include "support/api_fixture.h"
#include "support/prompt.h"

namespace {

const QString endpoint = "POST /wp-json/velquarin-proxy/v1/gemini";

class ResearchApiTest : public ApiFixture {
protected:
    ResearchApi research{api};
    QString sentPrompt() const { return lastRequest(endpoint).json()[u"prompt"].toString(); }
    void answer(const QString &text) { service.fail(endpoint, {.status = 200, .body = aiAnswerWith(text)}); }

    const QList<Shared<Venue>> venues{shared(Venue{.venueName = "Blue Room", .location = "Leeds", .venueId = "17"}),
                                      shared(Venue{.venueName = "The \"Anchor\"", .location = "Cork"})};
};

TEST_F(ResearchApiTest, CapacitiesAreReadFromTheCollectedPages) {
    answer(R"([{"id": "id-17", "capacity": 640, "used_context": true}])");
    const auto found = resultOf(research.fetchCapacities(venues, {{"id-17", "Capacity: 640"}, {"id-18", "another's"}}));
    EXPECT_EQ(sentPrompt(), promptFile("capacities"));
    EXPECT_EQ(found, (QList<FoundCapacity>{{"id-17", "640", true}, {"The \"Anchor\"-Cork", "N/A", false}}));
}

TEST_F(ResearchApiTest, CapacityAnswersComeInSeveralForms) {
    const FoundCapacity none{"id-17", "N/A", false};
    const std::pair<const char *, FoundCapacity> cases[]{
        {R"({"capacities": [{"id": "id-17", "capacity": "640"}]})", {"id-17", "640", false}},
        {R"({"venues": [{"id": "id-17", "capacity": 640, "used_context": "true"}]})", {"id-17", "640", false}},
        {R"(Here you are: [{"id": "id-17", "capacity": 640, "used_context": true}] Good luck!)",
         {"id-17", "640", true}},
        {R"(Here: [{"venues": [{"id": "id-17", "capacity": 640}]}])", {"id-17", "640", false}},
        {R"({"venues": [{"id": "id-17"}]})", none},
        {R"([{"id": "id-17", "capacity": "Unknown"}])", none},
        {R"([{"id": "id-17", "capacity": {"seated": 200}}])", none},
        {R"([{"id": "id-17", "capacity": 0}])", none},
        {"5", none}};
    for (const auto &[text, expected] : cases) {
        answer(text);
        EXPECT_EQ(resultOf(research.fetchCapacities(venues)).first(), expected) << text;
    }
    for (const char *text : {"I don't know.", R"(["640"])"}) {
        answer(text);
        EXPECT_THROW(resultOf(research.fetchCapacities(venues)), ApiException) << text;
    }
}

TEST_F(ResearchApiTest, ALongPageIsCut) {
    resultOf(research.fetchCapacities(venues, {{"id-17", QString(5001, 'x')}}));
    EXPECT_TRUE(sentPrompt().contains(QString(5000, 'x')));
    EXPECT_FALSE(sentPrompt().contains(QString(5001, 'x')));
}

TEST_F(ResearchApiTest, OnlyMissingCapacitiesAreAskedFor) {
    QList<Shared<Venue>> some;
    for (const char *capacity : {"1200", "Error", "  ", "N/A", "Not provided"})
        some << shared(Venue{.venueName = capacity, .capacity = capacity});
    answer("[]");
    QStringList asked;
    for (const auto &found : resultOf(research.enrichVenuesWithCapacities(some))) asked << found.venueKey;
    EXPECT_EQ(asked, QStringList({"  -", "N/A-", "Not provided-"}));

    service.forgetRequests();
    EXPECT_TRUE(resultOf(research.enrichVenuesWithCapacities(some.first(2))).isEmpty());
    EXPECT_TRUE(service.requests().isEmpty());
}

TEST_F(ResearchApiTest, ABookingContactIsNoneThatFailedBefore) {
    const Venue venue{.venueName = "Blue Room", .location = "Leeds"};
    answer(R"({"firstName": "Ada", "contactEmail": "c@x.example"})");
    const auto found = resultOf(research.fetchBookingContact(venue, {"a@x.example", "b@x.example"}));
    EXPECT_EQ(sentPrompt(), promptFile("booking_contact"));
    EXPECT_EQ(found.email, "c@x.example");
    EXPECT_EQ(found.linkedIn, "N/A");
    answer(R"({"firstName": "Talent", "lastName": "Buyer", "contactEmail": "A@x.example or c@x.example",
               "contactPhone": "Not available", "website": "tba.club.example",
               "contactLinkedIn": "No LinkedIn page found"})");
    const auto desk = resultOf(research.fetchBookingContact(venue, {"a@x.example"}));
    EXPECT_EQ(desk.firstName + desk.lastName + desk.phone + desk.linkedIn, "N/AN/AN/AN/A");
    EXPECT_EQ(desk.email, "c@x.example");
    EXPECT_EQ(desk.website, "tba.club.example");

    answer(R"({"contactPhone": 441632960000})");
    EXPECT_EQ(resultOf(research.fetchBookingContact(venue)).phone, "441632960000");
    EXPECT_EQ(sentPrompt(), promptFile("booking_contact_first_time"));
}

TEST_F(ResearchApiTest, TourCitiesComeAsAListOrInAnObject) {
    answer(R"({"count": 2, "cities": ["York", "Hull"], "more": ["Bath"]})");
    EXPECT_EQ(resultOf(research.generateTourCities({"Leeds", "New York, USA"}, 21)), QStringList({"York", "Hull"}));
    EXPECT_EQ(sentPrompt(), promptFile("tour_cities"));
    answer("```json\n[\"York\", 5]\n```");
    EXPECT_EQ(resultOf(research.generateTourCities({"Leeds"})), QStringList({"York", "5"}));
    EXPECT_EQ(sentPrompt(), promptFile("tour_cities_without_length"));
}

TEST_F(ResearchApiTest, TourCitiesTellWhyThereAreNone) {
    const std::pair<const char *, const char *> cases[]{
        {"", "AI returned an empty response for tour cities."},
        {R"({"count": 2})", "Unexpected AI response format for tour cities."},
        {"York and Hull", "Unexpected AI response format for tour cities."}};
    for (const auto &[text, message] : cases) {
        answer(text);
        try {
            resultOf(research.generateTourCities({"Leeds"}));
            FAIL() << text;
        } catch (const ApiException &failure) {
            EXPECT_EQ(failure.message, message);
        }
    }
}

// The service's own model: what it answers is what the application can read.
TEST_F(ResearchApiTest, TheLocalServiceKnowsItsVenues) {
    const auto listed = resultOf(VenueApi(api).searchVenuesInCity("Leeds, England, United Kingdom"));
    ASSERT_FALSE(listed.isEmpty());
    EXPECT_EQ(resultOf(research.fetchCapacities({listed.first()})).first().capacity, listed.first()->capacity);
    EXPECT_EQ(resultOf(research.generateTourCities({"England, United Kingdom"}, 12)).size(), 6);
}

} // namespace
