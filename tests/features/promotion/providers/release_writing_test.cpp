#include "features/promotion/providers/release_writing.h"

#include "features/itinerary/itinerary_fixture.h"
#include "features/tours/providers/workspace_providers.h"

namespace {

const QString endpoint = "POST /wp-json/velquarin-proxy/v1/gemini";

class ReleaseWritingTest : public ItineraryFixture {
protected:
    void SetUp() override { open({show(3, "Hall", "Leeds, UK")}); }
    Task<bool> write(const ReleaseOrder &order = {}) { return generatePressRelease(scope, tourId, order); }
    QString message() { return scope.read(releaseWorkProvider(tourId)).message; }
};

TEST_F(ReleaseWritingTest, ItIsWrittenOnceWithTheContactThatWasTypedJustNow) {
    (void)scope.notifier(tourProvider(tourId)).change([](Tour tour) {
        tour.mediaContactEmail = "press@north.example";
        return tour;
    });
    service.fail(endpoint, {.held = true});
    const auto first = write({.isForShow = true, .show = showKey(*showsIn(tour())[0])});
    EXPECT_FALSE(resultOf(write())) << "a second press does nothing";
    ASSERT_TRUE(runUntil([this] { return service.held() == 1; }));
    scope.write(lastSyncTimestampProvider, clock->instant());
    runPending();
    service.heal();
    EXPECT_TRUE(resultOf(first)) << "a synchronisation changes nothing";
    ASSERT_EQ(tour().savedPressReleases.size(), 1);
    const SavedPressRelease release = *tour().savedPressReleases[0];
    EXPECT_EQ(release.title, "Press Release for Hall - Mar 3, 2026");
    EXPECT_EQ(release.clientId, "Hall-Leeds, UK");
    EXPECT_TRUE(release.content.contains("press@north.example"));
}

TEST_F(ReleaseWritingTest, EveryFailureIsTold) {
    const Json nothing = JsonObject{{"candidates", Json::List()}};
    service.fail(endpoint, {.status = 200, .body = nothing});
    EXPECT_FALSE(resultOf(write()));
    EXPECT_EQ(message(), "The web service wrote no press release. Please try again.");
    service.fail(endpoint, {.status = 400});
    EXPECT_FALSE(resultOf(write()));
    EXPECT_TRUE(message().startsWith("The press release could not be written: ")) << message();
    change([](Tour tour) {
        tour.tourPlans.clear();
        return tour;
    });
    EXPECT_FALSE(resultOf(write()));
    EXPECT_EQ(message(), "Please confirm the tour first.");
    EXPECT_TRUE(tour().savedPressReleases.isEmpty());
}

TEST_F(ReleaseWritingTest, AStoppedOneIsNotStored) {
    service.fail(endpoint, {.held = true});
    const auto writing = write();
    ASSERT_TRUE(runUntil([this] { return service.held() == 1; }));
    scope.notifier(releaseWorkProvider(tourId)).stop();
    service.heal();
    EXPECT_FALSE(resultOf(writing));
    EXPECT_EQ(message(), "");
    EXPECT_TRUE(tour().savedPressReleases.isEmpty());
}

TEST_F(ReleaseWritingTest, TheProgramMayEndMeanwhile) {
    service.fail(endpoint, {.held = true});
    (void)write();
    ASSERT_TRUE(runUntil([this] { return service.held() == 1; }));
}

} // namespace
