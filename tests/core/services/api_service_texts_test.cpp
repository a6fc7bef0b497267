#include "features/tours/domain/tour.h"
#include "support/api_fixture.h"
#include "support/prompt.h"

namespace {

const QString endpoint = "POST /wp-json/velquarin-proxy/v1/gemini";

class TextsTest : public ApiFixture {
protected:
    TextsTest() {
        tour.artist = "Glass Harbour";
        tour.name = "Northern Lights";
        tour.savedVenues = {shared(Venue{.venueName = "Blue Room", .location = "Leeds"}),
                            shared(Venue{.venueName = "The Anchor", .location = "Cork"})};
    }
    QString sentPrompt() const { return lastRequest(endpoint).json()[u"prompt"].toString(); }
    void answer(const QString &text) { service.fail(endpoint, {.status = 200, .body = aiAnswerWith(text)}); }

    Tour tour;
};

TEST_F(TextsTest, APressReleaseForAShowNamesItsVenueAndThePressContact) {
    tour.mediaContactEmail = "press@example.org ";
    tour.mediaContactPhone = "  ";
    tour.mediaContactWebsite = "https://example.org";
    ItineraryItem show;
    show.venueName = "Blue Room";
    show.locationName = "Leeds";
    show.date = DateTime(QDate(2026, 4, 2));
    answer("  A release\n");
    EXPECT_EQ(resultOf(api->generatePressRelease("", "specific", shared(show), tour)), "  A release\n");
    EXPECT_EQ(sentPrompt(), promptFile("show_press_release"));
}

TEST_F(TextsTest, APressReleaseForTheTourNamesItsVenues) {
    tour.artistGenre = "";
    tour.artistBio = "Five friends.";
    tour.startDate = DateTime::parse(u"2026-04-01T20:15:00.000250Z");
    for (const char *mode : {"entire", "specific"}) {
        resultOf(api->generatePressRelease("Mention {tour} & rain", mode, nullptr, tour));
        EXPECT_EQ(sentPrompt(), promptFile("tour_press_release"));
    }
    resultOf(api->generatePressRelease("", "generic", nullptr, tour));
    EXPECT_EQ(sentPrompt(), promptFile("press_release_template"));
}

TEST_F(TextsTest, ALegalDocumentFollowsTheDetailsInTheirOrder) {
    answer("AGREEMENT");
    const JsonObject details{{"fee", 250.5}, {"venue", "Blue Room"}};
    EXPECT_EQ(resultOf(api->generateDocumentFromTemplate(details, "Performance Agreement")), "AGREEMENT");
    EXPECT_EQ(sentPrompt(), promptFile("legal_document"));
}

TEST_F(TextsTest, AShowDescriptionIsTrimmed) {
    answer("\n  Come early.  \n");
    EXPECT_EQ(resultOf(api->generateShowDescription("Glass Harbour", "Leeds", "Blue Room")), "Come early.");
    EXPECT_EQ(sentPrompt(), promptFile("show_description"));
}

TEST_F(TextsTest, NoTextWhenTheEndpointRefusesOrFails) {
    const Json refused = JsonObject{{"error", JsonObject{{"code", 400}, {"message", "Blocked"}}}};
    for (const auto &fault : {local_service::Fault{.status = 200, .body = refused}, {.status = 500}}) {
        service.fail(endpoint, fault);
        EXPECT_EQ(resultOf(api->generatePressRelease("", "entire", nullptr, tour)), std::nullopt);
        EXPECT_EQ(resultOf(api->generateLegalDocument("Rider", {})), std::nullopt);
        EXPECT_EQ(resultOf(api->generateShowDescription("a", "b", "c")), std::nullopt);
    }
}

TEST_F(TextsTest, AMediaContactComesInThreeParts) {
    const MediaOutlet outlet{.name = "Radio Leeds", .type = "Radio Station", .location = "Leeds"};
    const std::tuple<const char *, const char *, const char *, const char *> cases[]{
        {R"({"firstName": "Ada", "lastName": "Byron", "email": "ada@x.example"})", "Ada", "Byron", "ada@x.example"},
        {"```json\n{\"firstName\": \"Ada\"}\n```", "Ada", "N/A", "N/A"},
        {R"({"firstName": 5})", "Error", "Error", "Error"},
        {"I can't help with that.", "Error", "Error", "Error"}};
    for (const auto &[text, firstName, lastName, email] : cases) {
        answer(text);
        const auto contact = resultOf(api->fetchMediaContact(outlet));
        EXPECT_EQ(contact.firstName, firstName) << text;
        EXPECT_EQ(contact.lastName, lastName) << text;
        EXPECT_EQ(contact.email, email) << text;
    }
    EXPECT_EQ(sentPrompt(), promptFile("media_contact"));
}

TEST_F(TextsTest, LocalMediaComeInTheGroupsOfTheAnswer) {
    answer(R"({"Radio Stations": [{"name": "Radio Leeds", "type": "Radio Station", "location": "?"}], "note": "text",
               "Newspapers": []})");
    const auto groups = resultOf(api->fetchLocalMedia("Leeds", {"Local/Community", "Regional"}, "Blue Room"));
    EXPECT_EQ(sentPrompt(), promptFile("local_media"));
    ASSERT_EQ(groups.size(), 2);
    EXPECT_EQ(groups[0].name, "Radio Stations");
    EXPECT_EQ(groups[0].outlets.first()->location, "Leeds");
    EXPECT_EQ(groups[0].outlets.first()->searchSource, "Blue Room");
    EXPECT_EQ(groups[1].name, "Newspapers");

    answer(R"({"Newspapers": ["The Courier"]})");
    EXPECT_TRUE(resultOf(api->fetchLocalMedia("Leeds", {}, "")).isEmpty());
}

TEST_F(TextsTest, ABookingContactIsNoneThatFailedBefore) {
    const Venue venue{.venueName = "Blue Room", .location = "Leeds"};
    answer(R"({"firstName": "Ada", "contactEmail": "c@x.example"})");
    const auto found = resultOf(api->fetchBookingContact(venue, {"a@x.example", "b@x.example"}));
    EXPECT_EQ(sentPrompt(), promptFile("booking_contact"));
    EXPECT_EQ(found.email, "c@x.example");
    EXPECT_EQ(found.linkedIn, "N/A");

    answer(R"({"contactPhone": 441632960000})");
    EXPECT_EQ(resultOf(api->fetchBookingContact(venue)).phone, "Error");
    EXPECT_EQ(sentPrompt(), promptFile("booking_contact_first_time"));
}

} // namespace
