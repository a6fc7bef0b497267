#include "core/services/tour_api.h"

#include "core/errors/api_exception.h"
#include "features/tours/domain/tour.h"
#include "features/tours/domain/venue.h"
#include "support/api_fixture.h"

using local_service::Fault;

namespace {

const QByteArray rest = "/wp-json/velquarin/v1/";

class TourApiTest : public ApiFixture {
protected:
    TourApiTest() {
        tour.id = "tour_1";
        tour.name = "Northern Lights";
        tour.tourManager = "Mara";
    }
    Fault answering(const Json &body) const { return {.status = 200, .body = body}; }
    TourApi tours{api};
    Tour tour;
};

TEST_F(TourApiTest, UploadsAWholeTourAndReadsItBack) {
    const auto stored = resultOf(tours.createTour(tour));
    EXPECT_EQ(stored[u"name"], Json("Northern Lights"));
    EXPECT_EQ(lastRequest("POST tours").target, rest + "tours");
    EXPECT_EQ(lastRequest("POST tours").body, Json(tour.toJson()).toUtf8());
    EXPECT_EQ(lastRequest("POST tours").header("Content-Type"), "application/json");
    resultOf(tours.createTour(tour, user->id));
    EXPECT_EQ(lastRequest("POST tours").target, rest + "tours?account_id=" + user->id.toUtf8());
}

TEST_F(TourApiTest, OnlyAConfirmedUploadCounts) {
    const Json header = JsonObject{{"id", "tour_1"}, {"name", "From the service"}};
    const Json other = JsonObject{{"id", "tour_2"}};
    const Fault gone{.status = 404}, there{.status = 200, .body = header};
    const struct {
        const char *name;
        Fault upload, reading;
        std::optional<JsonObject> expected; // none: it failed
    } cases[] = {
        {"the tour itself", answering(header), gone, header.map()},
        {"success", answering(JsonObject{{"success", true}}), there, header.map()},
        {"success, not to be read", answering(JsonObject{{"success", true}}), {.status = 500}, JsonObject()},
        {"success, but nothing there", answering(JsonObject{{"success", true}}), gone, {}},
        {"a word", answering("OK"), there, header.map()},
        {"a word, not to be read", answering("OK"), gone, {}},
        {"a page", {.noJson = true}, gone, {}},
        {"no success", answering(JsonObject{{"success", false}, {"id", "tour_1"}}), there, {}},
        {"another tour", answering(other), there, {}},
        {"an empty object", answering(JsonObject()), there, {}},
        {"a refusal", {.status = 403}, there, {}},
    };
    for (const auto &expected : cases) {
        SCOPED_TRACE(expected.name);
        service.fail("POST tours", expected.upload);
        service.fail("GET tours/{}", expected.reading);
        std::optional<JsonObject> stored;
        try {
            stored = resultOf(tours.createTour(tour));
        } catch (const std::runtime_error &) {
            stored.reset();
        }
        EXPECT_EQ(stored, expected.expected);
    }
}

TEST_F(TourApiTest, AnUploadNeitherArrivesTwiceNorWaits) {
    service.fail("POST tours", {.delivery = Fault::Reset});
    EXPECT_THROW(resultOf(tours.createTour(tour)), HttpFailure);
    EXPECT_EQ(service.requests("POST tours").size(), 1);
    service.stop();
    connectivity->change({Connection::None});
    EXPECT_THROW(resultOf(tours.createTour(tour)), HttpFailure);
    EXPECT_THROW(resultOf(tours.deleteTour("tour_1")), HttpFailure);
    EXPECT_THROW(resultOf(tours.fetchFullTour("tour_1")), HttpFailure);
    EXPECT_THROW(resultOf(tours.fetchVenuesByArtists({"12-ada"})), HttpFailure);
}

TEST_F(TourApiTest, AChangeGoesOutOnlyForWhoMadeIt) {
    const QString mara = user->id;
    signIn(local_service::secondOwnerEmail);
    EXPECT_THROW(resultOf(tours.createTour(tour, {}, {.userId = mara})), std::runtime_error);
    EXPECT_THROW(resultOf(tours.deleteTour("tour_1", {.userId = mara})), std::runtime_error);
    EXPECT_TRUE(service.requests().isEmpty());
}

TEST_F(TourApiTest, ReadingTellsNoTourFromNoAnswer) {
    service.fail("GET tours/{}", {.status = 404});
    try {
        resultOf(tours.fetchFullTour("tour/1"));
        FAIL();
    } catch (const HttpFailure &failure) {
        EXPECT_EQ(failure.status(), 404);
    }
    EXPECT_TRUE(lastRequest("GET tours/{}").target.startsWith(rest + "tours/tour%2F1?_t=")) << "past all caches";
    service.fail("GET tours/{}", {.noJson = true});
    EXPECT_THROW(resultOf(tours.fetchFullTour("tour_1")), HttpFailure);
}

TEST_F(TourApiTest, VenuesComeFromBothListsOnce) {
    const Json blue = JsonObject{{"venueId", "1"}, {"venueName", "Blue"}, {"capacity", "100"}};
    const Json blueSaved = JsonObject{{"venueId", "1"}, {"venueName", "Blue"}, {"capacity", "200"}};
    const Json red = JsonObject{{"venueName", "Red"}, {"location", "Leeds"}};
    const Json green = JsonObject{{"venueId", "3"}, {"venueName", "Green"}};
    const auto textOf = [](const Json &json) { return Json(QString::fromUtf8(json.toUtf8())); };
    service.fail("GET tours/{}",
                 answering(JsonObject{{"saved_venues", textOf(Json::List{blueSaved, textOf(green), "{"})},
                                      {"discoveredVenues", Json::List{blue, 7, red}}}));
    QStringList found;
    for (const auto &venue : resultOf(tours.fetchProcessedTourData("tour_1")))
        found << venue->venueName + venue->capacity.value_or("");
    EXPECT_EQ(found, QStringList({"Blue200", "Red", "Green"}));

    service.fail("GET tours/{}", answering(JsonObject{{"savedVenues", ""}, {"discoveredVenues", Json::List{blue}}}));
    EXPECT_THROW(resultOf(tours.fetchProcessedTourData("tour_1")), ApiException);
}

TEST_F(TourApiTest, DeletesForTheActingUserAndSaysWhyItFailed) {
    service.fail("DELETE tours/{}", answering(JsonObject()));
    resultOf(tours.deleteTour("tour_1"));
    EXPECT_EQ(lastRequest("DELETE tours/{}").target, rest + "tours/tour_1");
    actingUserId = "7";
    resultOf(tours.deleteTour("tour_1"));
    EXPECT_EQ(lastRequest("DELETE tours/{}").target, rest + "tours/tour_1?user_id=7");
    resultOf(tours.deleteTour("tour_1", {.userId = user->id, .actingUserId = "8"}));
    EXPECT_EQ(lastRequest("DELETE tours/{}").target, rest + "tours/tour_1?user_id=8");

    service.fail("DELETE tours/{}", {.status = 404, .body = "No such tour"});
    try {
        resultOf(tours.deleteTour("tour_1"));
        FAIL();
    } catch (const HttpFailure &failure) {
        EXPECT_EQ(failure.message(), "Server error: No such tour");
        EXPECT_EQ(failure.status(), 404);
    }
}

TEST_F(TourApiTest, AsksWhetherANameIsTaken) {
    service.fail("GET tours/check-name", answering(JsonObject{{"exists", true}}));
    EXPECT_TRUE(resultOf(tours.checkTourName("Rock & Roll + 1/2")));
    EXPECT_EQ(lastRequest("GET tours/check-name").target,
              rest + "tours/check-name?name=Rock%20%26%20Roll%20%2B%201%2F2");
    actingUserId = "7";
    service.fail("GET tours/check-name", answering(JsonObject{{"exists", false}}));
    EXPECT_FALSE(resultOf(tours.checkTourName("x")));
    EXPECT_EQ(lastRequest("GET tours/check-name").target, rest + "tours/check-name?name=x&account_id=7");
    for (const Fault &fault : {Fault{.status = 500}, answering(JsonObject()), Fault{.noJson = true}}) {
        service.fail("GET tours/check-name", fault);
        EXPECT_THROW(resultOf(tours.checkTourName("x")), std::exception);
    }
}

TEST_F(TourApiTest, HandsOverGigRows) {
    service.fail("POST tours/{}/artists/sync", answering(JsonObject()));
    EXPECT_NO_THROW(
        resultOf(tours.syncArtistData("tour_1", "Ida", {JsonObject{{"Date", "2026-01-02"}, {"Capacity", ""}}})));
    EXPECT_EQ(lastRequest("POST tours/{}/artists/sync").body,
              R"({"artist":"Ida","rows":[{"Date":"2026-01-02","Capacity":""}]})");
}

TEST_F(TourApiTest, VenuesOfArtistsAreAskedForUnderBothNames) {
    service.fail("POST get-venues-by-artists", answering(Json::List{JsonObject{{"venue_name", "Blue Room"}}}));
    const auto venues = resultOf(tours.fetchVenuesByArtists({"12-ada", "13-bo"}));
    ASSERT_EQ(venues.size(), 1);
    EXPECT_EQ(venues.first()->venueName, "Blue Room");
    EXPECT_EQ(service.requests().last().body, R"({"artists":["12-ada","13-bo"],"slugs":["12-ada","13-bo"]})");
}

TEST_F(TourApiTest, ASavedVenueIsDeletedByItsKey) {
    const auto &stored = service.state.tours.first();
    const auto count = stored.document[u"savedVenues"].list().size();
    const Venue venue = Venue::fromMap(stored.document[u"savedVenues"].list().first());
    resultOf(tours.deleteSavedVenue(stored.id, venue.key()));
    EXPECT_EQ(stored.document[u"savedVenues"].list().size(), count - 1);
    EXPECT_THROW(resultOf(tours.deleteSavedVenue(stored.id, "Blue Room/Bar-Leeds")), HttpFailure);
    EXPECT_EQ(lastRequest("DELETE tours/{}/venues/{}").target,
              rest + "tours/" + stored.id.toLatin1() + "/venues/Blue%20Room%2FBar-Leeds");
}

} // namespace
