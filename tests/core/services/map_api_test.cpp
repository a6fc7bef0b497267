#include "core/services/map_api.h"
#include "features/tours/domain/venue.h"

#include "core/errors/api_exception.h"
#include "features/tours/domain/venue_findings.h"
#include "support/api_fixture.h"

using namespace std::chrono_literals;

namespace {

const QString geocoder = "GET /geocoder/search", ownRoute = "POST route",
              publicRoute = "GET /router/route/v1/driving/{}";

class MapApiTest : public ApiFixture {
protected:
    MapApi map{api};
    QList<FoundCoordinates> geocode(QList<Shared<Venue>> venues) {
        const auto work = map.fetchGeocodes(venues);
        EXPECT_TRUE(clock->skipPausesUntil([&work] { return work.ready(); }));
        return resultOf(work);
    }
    void answerRoute(const Json &points) {
        service.fail(ownRoute, {.status = 200, .body = JsonObject{{"points", points}, {"distance", 7}}});
    }

    const QList<GeoPoint> waypoints{{52, 5.25}, {-0.5, 4}};
};

Shared<Venue> venue(const QString &name, std::optional<QString> address = {}) {
    return shared(Venue{.venueName = name, .location = "Leeds, England, United Kingdom", .streetAddress = address});
}

TEST_F(MapApiTest, VenuesAreLookedUpOneByOneWithAPauseBeforeEach) {
    int progress = 0;
    const auto work =
        map.fetchGeocodes({venue("12 Mill Street"), venue("13 Mill Street")},
                          [&](int number, int count, const QString &) { progress = number * 10 + count; });
    ASSERT_TRUE(runUntil([&] { return clock->waiting() == 1; }));
    EXPECT_EQ(progress, 12);
    clock->advance(999ms);
    EXPECT_TRUE(service.requests(geocoder).isEmpty());
    clock->advance(1ms);
    ASSERT_TRUE(runUntil([&] { return clock->waiting() == 1; }));
    EXPECT_EQ(progress, 22);
    clock->advance(1s);
    const auto found = resultOf(work);
    ASSERT_EQ(found.size(), 2);
    EXPECT_EQ(found[1].venueKey, "13 Mill Street-Leeds, England, United Kingdom");
    EXPECT_TRUE(found[1].latitude.startsWith("53.")) << found[1].latitude.toStdString();
}

TEST_F(MapApiTest, AllWhoLookForPlacesStandInOneQueue) {
    const auto venues = map.fetchGeocodes({venue("Nowhere", "12 Mill Street")});
    const auto place = map.locate("Nowhere", "Leeds, England, United Kingdom");
    for (int number = 1; number <= 4; ++number) {
        ASSERT_TRUE(runUntil([&] { return clock->waiting() > 0; }));
        clock->advance(999ms);
        runPending();
        EXPECT_EQ(service.requests(geocoder).size(), number - 1) << "also after a place that isn't known";
        clock->advance(1ms);
        ASSERT_TRUE(runUntil([&] { return service.requests(geocoder).size() == number; }));
    }
    EXPECT_EQ(resultOf(venues).size(), 1);
    ASSERT_TRUE(resultOf(place));
    EXPECT_NEAR(resultOf(place)->latitude, 53.8, 0.1);
}

TEST_F(MapApiTest, APlaceIsOnEarth) {
    const auto placed = [this](const char *latitude, const char *longitude) {
        service.fail(geocoder, {.status = 200, .body = Json::List{JsonObject{{"lat", latitude}, {"lon", longitude}}}});
        return geocode({venue("Hall"), venue("Barn")}).first().latitude;
    };
    EXPECT_EQ(placed("53.8", "-1.5"), "53.8");
    for (const char *nonsense : {"north", "", "nan", "530.8"})
        EXPECT_THROW(placed(nonsense, "-1.5"), ApiException) << nonsense;
}

TEST_F(MapApiTest, TheGeocoderLearnsWhoAsksButGetsNoToken) {
    geocode({venue("A+B & C")});
    const auto request = lastRequest(geocoder);
    EXPECT_EQ(request.target,
              "/geocoder/search?q=A%2BB%20%26%20C%2C%20Leeds%2C%20England%2C%20United%20Kingdom&format=json&limit=1");
    EXPECT_EQ(request.header("User-Agent"), "Velquarin/2.0 (developers@velquarin.example)");
    EXPECT_EQ(request.header("Authorization"), "");
}

TEST_F(MapApiTest, AnUnknownVenueIsLookedUpByItsAddress) {
    const auto found = geocode({venue("Nowhere", "12 Mill Street"), venue("Nowhere"), venue("Nowhere", "")});
    EXPECT_TRUE(found[0].latitude.startsWith("53."));
    EXPECT_EQ(found[1].latitude, "N/A");
    EXPECT_EQ(found[2].longitude, "N/A");
    EXPECT_EQ(service.requests(geocoder).size(), 4);
    EXPECT_EQ(service.requests(geocoder)[1].query("q"), "12 Mill Street, Leeds, England, United Kingdom");
}

TEST_F(MapApiTest, AFailedLookupDoesNotEndTheRun) {
    const Json number = Json::List{JsonObject{{"lat", 53.8}, {"lon", "-1.5"}}};
    for (const auto &fault : {local_service::Fault{.status = 500, .times = 1},
                              {.status = 200, .body = number, .times = 1},
                              {.noJson = true, .times = 1}}) {
        service.fail(geocoder, fault);
        const auto found = geocode({venue("12 Mill Street"), venue("12 Mill Street")});
        EXPECT_EQ(found[0].latitude, "Error");
        EXPECT_EQ(found[0].longitude, "Error");
        EXPECT_TRUE(found[1].latitude.startsWith("53."));
    }
}

TEST_F(MapApiTest, ARefusedLookupNeitherRenewsTheSessionNorEndsIt) {
    service.fail(geocoder, {.status = 401});
    EXPECT_THROW(geocode({venue("12 Mill Street")}), HttpFailure);
    EXPECT_TRUE(saved.isEmpty());
    EXPECT_TRUE(signedOutBy.isEmpty());
}

TEST_F(MapApiTest, NobodySignedInLooksNothingUp) {
    user.reset();
    EXPECT_THROW(resultOf(map.fetchGeocodes({venue("12 Mill Street")})), std::runtime_error);
    EXPECT_TRUE(service.requests().isEmpty());
}

TEST_F(MapApiTest, AStoppedRunGivesWhatItFound) {
    std::stop_source run;
    const auto work = map.fetchGeocodes({venue("12 Mill Street"), venue("13 Mill Street")}, {}, run.get_token());
    clock->advance(1s);
    ASSERT_TRUE(runUntil([&] { return clock->waiting() == 1; }));
    run.request_stop();
    EXPECT_EQ(resultOf(work).size(), 1);

    std::stop_source other;
    service.fail(geocoder, {.held = true});
    const auto asking = map.fetchGeocodes({venue("12 Mill Street")}, {}, other.get_token());
    ASSERT_TRUE(clock->skipPausesUntil([&] { return service.held() == 1; }));
    other.request_stop();
    EXPECT_TRUE(resultOf(asking).isEmpty());
}

TEST_F(MapApiTest, ALineThatBreaksEndsTheRunWithWhatWasFound) {
    const auto work = map.fetchGeocodes({venue("12 Mill Street"), venue("13 Mill Street"), venue("14 Mill Street")});
    clock->advance(1s);
    ASSERT_TRUE(runUntil([&] { return clock->waiting() == 1; }));
    service.stop();
    clock->advance(1s);
    EXPECT_EQ(resultOf(work).size(), 1);
    EXPECT_THROW(geocode({venue("12 Mill Street"), venue("13 Mill Street")}), HttpFailure);
}

TEST_F(MapApiTest, ARouteComesFromTheWebServiceInEitherForm) {
    const Route expected{{{52, 5}, {52.5, 5.25}}, 7};
    for (const char *points : {"[[52, 5], [52.5, 5.25]]", R"([{"lat": 52, "lng": 5}, {"lat": 52.5, "lng": 5.25}])"}) {
        answerRoute(*Json::parse(points));
        EXPECT_EQ(resultOf(map.fetchRoute(waypoints)), expected);
    }
    EXPECT_EQ(lastRequest(ownRoute).body, R"({"waypoints":[{"lat":52.0,"lng":5.25},{"lat":-0.5,"lng":4.0}]})");
    EXPECT_TRUE(service.requests(publicRoute).isEmpty());
}

TEST_F(MapApiTest, WithoutARouteThePublicServiceIsAsked) {
    const Json position = Json::List{4.89, 52.37};
    const Json route = JsonObject{{"distance", 850}, {"geometry", JsonObject{{"coordinates", Json::List{position}}}}};
    service.fail(publicRoute, {.status = 200, .body = JsonObject{{"routes", Json::List{route}}}});
    const auto check = [&](const char *why) {
        service.forgetRequests();
        EXPECT_EQ(resultOf(map.fetchRoute(waypoints)), (Route{{{52.37, 4.89}}, 0.85})) << why;
        EXPECT_EQ(service.requests(publicRoute).size(), 1) << why;
    };
    service.fail(ownRoute, {.status = 404});
    check("missing endpoint");
    service.fail(ownRoute, {.status = 500});
    check("failure");
    answerRoute(Json::List());
    check("no points");
    answerRoute(Json::List{"here"});
    check("unreadable points");

    const auto request = lastRequest(publicRoute);
    EXPECT_EQ(request.target, "/router/route/v1/driving/5.25,52.0;4.0,-0.5?overview=full&geometries=geojson");
    EXPECT_EQ(request.header("User-Agent"), "VelquarinApp/2.0 (developers@velquarin.example)");
    EXPECT_EQ(request.header("Authorization"), "");
}

TEST_F(MapApiTest, WithoutARoadTheRouteIsEmpty) {
    service.fail(ownRoute, {.status = 500});
    service.fail(publicRoute, {.status = 200, .body = JsonObject{{"routes", Json::List()}}});
    EXPECT_EQ(resultOf(map.fetchRoute(waypoints)), Route());
    service.fail(publicRoute, {.delivery = local_service::Fault::Reset});
    EXPECT_THROW(resultOf(map.fetchRoute(waypoints)), HttpFailure);
}

} // namespace
