#include "core/services/places_service.h"
#include "features/tours/domain/venue.h"

#include "local_service/local_service.h"
#include "local_service/venue_directory.h"
#include "support/fake_platform.h"
#include "support/run_loop.h"

#include <gtest/gtest.h>

namespace {

const QString route = "GET verify-venue";

class PlacesServiceTest : public testing::Test {
protected:
    PlacesServiceTest() {
        service.start();
        places = std::make_unique<PlacesService>(QUrl(service.address()), std::make_shared<FakeConnectivity>());
    }
    void report(const Json &status, int times = -1) {
        service.fail(route, {.status = 200, .body = JsonObject{{"business_status", status}}, .times = times});
    }
    static Shared<Venue> venue(const QString &name) {
        return shared(Venue{.venueName = name, .location = "Leeds & York"});
    }

    local_service::LocalService service;
    std::unique_ptr<PlacesService> places;
};

TEST_F(PlacesServiceTest, OnlyAVenueClosedForGoodIsGone) {
    for (const char *status : {"OPERATIONAL", "CLOSED_TEMPORARILY", ""}) {
        report(status);
        EXPECT_TRUE(resultOf(places->isVenueOperational(venue("A"), "token"))) << status;
    }
    report("closed_permanently");
    EXPECT_FALSE(resultOf(places->isVenueOperational(venue("A"), "token")));
    for (const auto &doubt : {local_service::Fault{.status = 403},
                              {.status = 401},
                              {.noJson = true},
                              {.delivery = local_service::Fault::Reset}}) {
        service.fail(route, doubt);
        EXPECT_TRUE(resultOf(places->isVenueOperational(venue("A"), "token")));
    }
}

TEST_F(PlacesServiceTest, AsksInTheNameOfTheUser) {
    report(nullptr);
    resultOf(places->isVenueOperational(venue("A"), "token"));
    const auto request = service.requests().last();
    EXPECT_EQ(request.target, "/wp-json/velquarin/v1/verify-venue?venue_name=A&location=Leeds%20%26%20York");
    EXPECT_EQ(request.header("Authorization"), "Bearer token");
    EXPECT_EQ(request.header("Accept-Language"), "en");
    EXPECT_TRUE(request.header("User-Agent").startsWith("VelquarinApp/1.0.0 (linux/"))
        << request.header("User-Agent").toStdString();
}

TEST_F(PlacesServiceTest, KeepsTheOthersInTheirOrder) {
    QList<Shared<Venue>> venues, open;
    service.state.addAccount({.id = 70, .email = "ada@x.example"});
    for (const auto &listed : local_service::venueDirectory().first(200)) {
        venues << shared(Venue::fromMap(local_service::tourVenue(listed)));
        if (!listed.closed) open << venues.last();
    }
    ASSERT_LT(open.size(), venues.size());
    EXPECT_EQ(resultOf(places->verifyVenuesOperational(venues, service.state.tokens.issue(70))), open);
}

TEST_F(PlacesServiceTest, WithoutATokenEveryVenueStays) {
    const QList<Shared<Venue>> venues{venue("A")};
    EXPECT_EQ(resultOf(places->verifyVenuesOperational(venues, "")), venues);
    EXPECT_TRUE(service.requests().isEmpty());
}

} // namespace
