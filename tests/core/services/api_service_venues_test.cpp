#include "support/api_fixture.h"

namespace {

class VenuesTest : public ApiFixture {
protected:
    QByteArray lastTarget() const {
        return service.requests().last().target.mid(int(strlen("/wp-json/velquarin/v1/")));
    }
    void answer(const QString &route, const Json &body, int status = 200) {
        service.fail(route, {.status = status, .body = body});
    }
};

TEST_F(VenuesTest, CountriesAreNamedAsTheWebServiceNamesThem) {
    resultOf(api->searchLocations("New York", {"Great Britain", "United Kingdom", "France"}));
    EXPECT_EQ(lastTarget(), "locations/search?q=New%20York&countries=United%20Kingdom%2CFrance");
    resultOf(api->searchLocations("a+b"));
    EXPECT_EQ(lastTarget(), "locations/search?q=a%2Bb");
    resultOf(api->fetchVenueTypes({"United States", "Republic of Ireland", "New Zealand"}));
    EXPECT_EQ(lastTarget(), "venue-types?countries=USA,Ireland,New%20Zealand");
    resultOf(api->fetchVenueTypes({}));
    EXPECT_EQ(lastTarget(), "venue-types?countries=");
    resultOf(api->searchVenuesInCity("New York", {"United States"}));
    EXPECT_EQ(lastTarget(), "venues/search?location=New%20York&per_page=1000&countries=USA");
}

TEST_F(VenuesTest, SuggestionsAreTexts) {
    EXPECT_EQ(resultOf(api->searchLocations("springf", {"United States"})),
              QStringList({"Springfield, Illinois, USA", "Springfield, Missouri, USA"}));
    EXPECT_TRUE(resultOf(api->searchCountries("germ")).contains("Germany"));
    answer("GET countries/search", Json::List{"A", 5});
    EXPECT_EQ(resultOf(api->searchCountries("x")), QStringList({"A", "5"}));
    answer("GET venue-types", Json::List{"Club", 5});
    EXPECT_TRUE(resultOf(api->fetchVenueTypes({"France"})).isEmpty());
}

TEST_F(VenuesTest, VenuesOfACityAreMarkedAsFoundThere) {
    const auto venues = resultOf(api->searchVenuesInCity("Leeds, England, United Kingdom"));
    ASSERT_GT(venues.size(), 10);
    for (const auto &venue : venues) EXPECT_EQ(venue->artists, QStringList("City Search"));
    EXPECT_FALSE(venues.first()->venueId.isEmpty());
    for (const char *body :
         {R"({"success": false, "data": [{}]})", R"({"success": true})", R"({"success": true, "data": 5})", "[]"}) {
        answer("GET venues/search", *Json::parse(body));
        EXPECT_TRUE(resultOf(api->searchVenuesInCity("Leeds")).isEmpty()) << body;
    }
}

TEST_F(VenuesTest, VenuesOfArtistsAreAskedForUnderBothNames) {
    answer("POST get-venues-by-artists", Json::List{JsonObject{{"venue_name", "Blue Room"}}});
    const auto venues = resultOf(api->fetchVenuesByArtists({"12-ada", "13-bo"}));
    ASSERT_EQ(venues.size(), 1);
    EXPECT_EQ(venues.first()->venueName, "Blue Room");
    EXPECT_EQ(service.requests().last().body, R"({"artists":["12-ada","13-bo"],"slugs":["12-ada","13-bo"]})");
}

TEST_F(VenuesTest, ContactDataBelongToTheVenueThatWasAskedFor) {
    answer("GET venues/{}/contact-info",
           JsonObject{{"success", true}, {"data", JsonObject{{"contact_email", "A@x.example"}}}});
    const auto venue = resultOf(api->fetchVenueContactInfo("a/b"));
    ASSERT_TRUE(venue);
    EXPECT_EQ(venue->venueId, "a/b");
    EXPECT_EQ(*venue->contactEmail, "a@x.example");
    EXPECT_EQ(lastTarget(), "venues/a%2Fb/contact-info");
    answer("GET venues/{}/contact-info", JsonObject{{"success", true}, {"data", JsonObject()}});
    EXPECT_FALSE(resultOf(api->fetchVenueContactInfo("5")));
    answer("GET venues/{}/contact-info", {}, 500);
    EXPECT_FALSE(resultOf(api->fetchVenueContactInfo("5")));
}

TEST_F(VenuesTest, VenuesThatCouldNotBeEnrichedComeBackAsTheyWere) {
    const QList<Shared<Venue>> venues{shared(Venue{.venueName = "Blue Room", .location = "Leeds"})};
    EXPECT_EQ(resultOf(api->enrichVenuesWithContacts(venues)).first()->venueName, "Blue Room");
    EXPECT_EQ(service.requests().last().json()[u"venues"].list().first(), Json(venues.first()->toMap()));
    answer("POST venues/enrich", JsonObject{{"venues", 1}});
    EXPECT_EQ(resultOf(api->enrichVenuesWithContacts(venues)), venues);
    answer("POST venues/enrich", {}, 500);
    EXPECT_EQ(resultOf(api->enrichVenuesWithContacts(venues)), venues);
}

TEST_F(VenuesTest, EmailsAreVerifiedWhereTheServerCan) {
    EXPECT_EQ(resultOf(api->verifyEmails({"a@x.example"}))[u"results"].list().size(), 1);
    service.fail("POST verify-emails", {.status = 404});
    EXPECT_TRUE(resultOf(api->verifyEmails({"a@x.example"})).isEmpty());
}

TEST_F(VenuesTest, ScoresComeByVenueId) {
    const Json scores = JsonObject{{"123", JsonObject{{"score", 87.5}, {"tier", "A"}}}};
    answer("POST venues/scores", JsonObject{{"success", true}, {"scores", scores}});
    EXPECT_EQ(Json(resultOf(api->fetchVenueScores({"123"}))), scores);
    EXPECT_EQ(service.requests().last().body, R"({"venue_ids":["123"]})");
    answer("POST venues/scores", JsonObject{{"success", false}, {"scores", scores}});
    EXPECT_TRUE(resultOf(api->fetchVenueScores({"123"})).isEmpty());
}

TEST_F(VenuesTest, OtherUsersNeverLearnOfAFailedLookup) {
    Venue venue{.venueName = "Blue Room", .location = "Leeds", .venueId = "17", .capacity = "N/A"};
    venue.contactPhone = "Error";
    venue.website = "";
    venue.about = "A cellar";
    resultOf(api->updateGlobalVenue(venue));
    EXPECT_EQ(lastTarget(), "global-cache/17");
    EXPECT_EQ(service.requests().last().body,
              R"({"venue_id":"17","name":"Blue Room","location":"Leeds","capacity":"N/A","about":"A cellar"})");
}

TEST_F(VenuesTest, ASavedVenueIsDeletedByItsKey) {
    const auto &tour = service.state.tours.first();
    const auto count = tour.document[u"savedVenues"].list().size();
    const Venue venue = Venue::fromMap(tour.document[u"savedVenues"].list().first());
    EXPECT_TRUE(resultOf(api->deleteSavedVenue(tour.id, venue.key())));
    EXPECT_EQ(tour.document[u"savedVenues"].list().size(), count - 1);
    EXPECT_FALSE(resultOf(api->deleteSavedVenue(tour.id, "Blue Room/Bar-Leeds")));
    EXPECT_EQ(lastTarget(), "tours/" + tour.id.toLatin1() + "/venues/Blue%20Room%2FBar-Leeds");
}

} // namespace
