#include "core/services/text_api.h"

#include "core/errors/api_exception.h"
#include "features/tours/domain/itinerary_days.h"
#include "features/tours/domain/media_outlet.h"
#include "features/tours/domain/tour.h"
#include "features/tours/domain/venue.h"
#include "support/api_fixture.h"
#include "support/prompt.h"

namespace {

const QString endpoint = "POST /wp-json/velquarin-proxy/v1/gemini";

class TextApiTest : public ApiFixture {
protected:
    TextApiTest() {
        tour.artist = "Glass Harbour";
        tour.name = "Northern Lights";
        tour.savedVenues = {shared(Venue{.venueName = "Blue Room", .location = "Leeds"}),
                            shared(Venue{.venueName = "The Anchor", .location = "Cork"})};
    }
    QString sentPrompt() const { return lastRequest(endpoint).json()[u"prompt"].toString(); }
    void answer(const QString &text) { service.fail(endpoint, {.status = 200, .body = aiAnswerWith(text)}); }

    TextApi texts{api};
    Tour tour;
};

TEST_F(TextApiTest, APressReleaseForAShowNamesItsVenueAndThePressContact) {
    tour.mediaContactEmail = "press@example.org ";
    tour.mediaContactPhone = "  ";
    tour.mediaContactWebsite = "https://example.org";
    ItineraryItem show;
    show.venueName = "Blue Room";
    show.locationName = "Leeds";
    show.date = DateTime(QDate(2026, 4, 2));
    answer("  A release\n");
    EXPECT_EQ(resultOf(texts.generatePressRelease("", "specific", shared(show), tour)), "  A release\n");
    EXPECT_EQ(sentPrompt(), promptFile("show_press_release"));
}

TEST_F(TextApiTest, APressReleaseForTheTourNamesItsVenues) {
    tour.artistGenre = "";
    tour.artistBio = "Five friends.";
    tour.startDate = DateTime::parse(u"2026-04-01T20:15:00.000250Z");
    for (const char *mode : {"entire", "specific"}) {
        resultOf(texts.generatePressRelease("Mention {tour} & rain", mode, nullptr, tour));
        EXPECT_EQ(sentPrompt(), promptFile("tour_press_release"));
    }
    tour.savedVenues << shared(Venue{.venueName = "Never asked", .location = "Hull"});
    const auto show = [](const char *venue, bool confirmed) {
        return shared(
            ItineraryItem{.activity = showDay, .venueName = venue, .locationName = "Leeds", .confirmed = confirmed});
    };
    const std::pair<ItineraryDays, const char *> cases[] = {
        {{show("Hall", true), show("Hall", true), show("Club", false)}, "- Hall, Leeds"},
        {{show("Club", false)}, "- Club, Leeds"}};
    for (const auto &[days, venues] : cases) {
        tour.tourPlans = {shared(TourPlan{.itinerary = days})};
        resultOf(texts.generatePressRelease("", "entire", nullptr, tour));
        EXPECT_EQ(sentPrompt().section("playing:", 1).section("Include", 0, 0).trimmed(), venues);
    }
    resultOf(texts.generatePressRelease("", "generic", nullptr, tour));
    EXPECT_EQ(sentPrompt(), promptFile("press_release_template"));
}

TEST_F(TextApiTest, ALegalDocumentFollowsTheDetailsInTheirOrder) {
    answer("AGREEMENT");
    const JsonObject details{{"fee", 250.5}, {"venue", "Blue Room"}};
    EXPECT_EQ(resultOf(texts.generateDocumentFromTemplate(details, "Performance Agreement")), "AGREEMENT");
    EXPECT_EQ(sentPrompt(), promptFile("legal_document"));
}

TEST_F(TextApiTest, AShowDescriptionIsTrimmed) {
    answer("\n  Come early.  \n");
    EXPECT_EQ(resultOf(texts.generateShowDescription("Glass Harbour", "Leeds", "Blue Room")), "Come early.");
    EXPECT_EQ(sentPrompt(), promptFile("show_description"));
}

TEST_F(TextApiTest, ARefusalIsNoText) {
    const Json refused = JsonObject{{"error", JsonObject{{"code", 400}, {"message", "Blocked"}}}};
    for (const auto &fault : {local_service::Fault{.status = 200, .body = refused}, {.status = 500}}) {
        service.fail(endpoint, fault);
        EXPECT_THROW(resultOf(texts.generatePressRelease("", "entire", nullptr, tour)), std::runtime_error);
        EXPECT_THROW(resultOf(texts.generateLegalDocument("Rider", {})), std::runtime_error);
        EXPECT_THROW(resultOf(texts.generateShowDescription("a", "b", "c")), std::runtime_error);
    }
}

TEST_F(TextApiTest, AMediaContactComesInThreeParts) {
    const MediaOutlet outlet{.name = "Radio Leeds", .type = "Radio Station", .location = "Leeds"};
    const std::tuple<const char *, const char *, const char *, const char *> cases[]{
        {R"({"firstName": "Ada", "lastName": "Byron", "email": "ada@x.example"})", "Ada", "Byron", "ada@x.example"},
        {"```json\n{\"firstName\": \"Ada\"}\n```", "Ada", "N/A", "N/A"}};
    for (const auto &[text, firstName, lastName, email] : cases) {
        answer(text);
        const auto contact = resultOf(texts.fetchMediaContact(outlet));
        EXPECT_EQ(contact.firstName, firstName) << text;
        EXPECT_EQ(contact.lastName, lastName) << text;
        EXPECT_EQ(contact.email, email) << text;
    }
    EXPECT_EQ(sentPrompt(), promptFile("media_contact"));
    for (const char *text : {R"({"firstName": 5})", "I can't help with that."}) {
        answer(text);
        EXPECT_THROW(resultOf(texts.fetchMediaContact(outlet)), ApiException) << text;
    }
}

TEST_F(TextApiTest, LocalMediaComeInTheGroupsOfTheAnswer) {
    answer(R"({"Radio Stations": [{"name": "Radio Leeds", "type": "Radio Station", "location": "?"}], "note": "text",
               "Newspapers": []})");
    const auto groups = resultOf(texts.fetchLocalMedia(
        {.location = "Leeds", .scopes = {"Local/Community", "Regional"}, .searchSource = "Blue Room"}));
    EXPECT_EQ(sentPrompt(), promptFile("local_media"));
    ASSERT_EQ(groups.size(), 2);
    EXPECT_EQ(groups[0].name, "Radio Stations");
    EXPECT_EQ(groups[0].outlets.first()->location, "Leeds");
    EXPECT_EQ(groups[0].outlets.first()->searchSource, "Blue Room");
    EXPECT_EQ(groups[1].name, "Newspapers");

    const auto around = resultOf(texts.fetchLocalMedia({.location = "Leeds", .radius = "30 mi"}));
    EXPECT_TRUE(sentPrompt().contains("Location: Leeds, and the surrounding areas within 30 mi\n"));
    EXPECT_EQ(around[0].outlets.first()->location, "Leeds");

    answer(R"({"Newspapers": ["The Courier"]})");
    EXPECT_THROW(resultOf(texts.fetchLocalMedia({.location = "Leeds"})), ApiException);
}

} // namespace
