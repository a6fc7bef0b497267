#include "features/promotion/providers/local_media.h"

#include "features/itinerary/itinerary_fixture.h"
#include "features/tours/domain/media_outlet.h"

namespace {

const QString endpoint = "POST /wp-json/velquarin-proxy/v1/gemini";

class LocalMediaTest : public ItineraryFixture {
protected:
    void SetUp() override { open({show(3, "Hall", "Leeds, UK"), show(4, "Club", "York, UK")}); }
    LocalMedia &media() { return scope.notifier(localMediaProvider(tourId)); }
    Task<> search(const QList<MediaPlace> &places) { return media().findLocalMedia({.places = places}); }
    QStringList names() {
        QStringList names;
        for (const auto &outlet : tour().savedMedia) names << outlet->name;
        return names;
    }
    void addToCampaign(const QList<MediaOutlet> &outlets) {
        change([&outlets](Tour tour) {
            for (const MediaOutlet &each : outlets) tour.savedMedia << shared(each);
            return tour;
        });
    }
    const MediaPlace hall{"Leeds, UK", "Hall"}, club{"York, UK", "Club"};
};

TEST_F(LocalMediaTest, SeveralVenuesAreOnePieceOfWork) {
    service.fail(endpoint, {.held = true});
    const auto searching = search({hall, club});
    ASSERT_TRUE(runUntil([this] { return service.held() == 2; }));
    EXPECT_EQ(scope.read(mediaSearchWorkProvider(tourId)).total, 2);
    service.heal();
    resultOf(searching);
    EXPECT_TRUE(names().contains("Leeds Courier") && names().contains("York Courier"));
    EXPECT_EQ(tour().savedMedia.first()->savedToCampaign, false);
    EXPECT_EQ(scope.read(localMediaProvider(tourId)).size(), names().size());
    EXPECT_EQ(scope.read(mediaSearchWorkProvider(tourId)).message,
              QString("Found %1 media outlets.").arg(names().size()));
    const auto before = names();
    resultOf(search({hall}));
    EXPECT_EQ(names(), before) << "they were known";
    EXPECT_LT(scope.read(localMediaProvider(tourId)).size(), before.size()) << "the latest search alone";
}

TEST_F(LocalMediaTest, WhatWasFoundStaysWhenTheRestIsStopped) {
    service.fail(endpoint, {.held = true, .times = 3});
    const auto searching = search({hall, club, {"Cork", "Cork"}, {"Bern", "Bern"}, {"Graz", "Graz"}});
    ASSERT_TRUE(runUntil([this] { return service.held() == 3 && names().size() >= 12; })) << "two of them are done";
    const auto found = names();
    scope.notifier(mediaSearchWorkProvider(tourId)).stop();
    service.heal();
    resultOf(searching);
    EXPECT_EQ(names(), found);
}

TEST_F(LocalMediaTest, FindsWhomToWriteToWhereNobodyIsKnown) {
    addToCampaign({{.name = "Courier", .type = "Newspaper", .contactFirstName = "Jo", .email = "N/A"},
                   {.name = "Echo", .type = "Newspaper", .email = "desk at echo"},
                   {.name = "Radio", .type = "Radio Station", .email = "jo@radio.example"},
                   {.name = "Zine", .type = "Magazine", .savedToCampaign = false}});
    resultOf(media().fetchEmailsForAllOutlets());
    EXPECT_EQ(scope.read(mediaContactWorkProvider(tourId)).message, "Found 2 of 2 email addresses.");
    const auto outlets = tour().savedMedia;
    EXPECT_TRUE(outlets[0]->hasValidEmail() && outlets[1]->hasValidEmail());
    EXPECT_EQ(outlets[2]->email, "jo@radio.example");
    EXPECT_FALSE(outlets[3]->email);
    resultOf(media().fetchEmailsForAllOutlets());
    EXPECT_EQ(scope.read(mediaContactWorkProvider(tourId)).message, "All outlets already have emails fetched.");
}

TEST_F(LocalMediaTest, AnOutletThatWasChosenJustNowIsLookedUp) {
    const auto choosing = scope.notifier(tourProvider(tourId)).change([](Tour tour) {
        return withOutletInCampaign(std::move(tour), {.name = "Courier", .type = "Newspaper"}, true);
    });
    resultOf(media().fetchEmailsForAllOutlets());
    EXPECT_EQ(scope.read(mediaContactWorkProvider(tourId)).message, "Found 1 of 1 email address.");
    EXPECT_TRUE(tour().savedMedia.first()->hasValidEmail());
}

TEST_F(LocalMediaTest, FailuresAreToldAndChangeNothing) {
    addToCampaign({{.name = "Courier", .type = "Newspaper"}});
    service.fail(endpoint, {.status = 400});
    resultOf(search({hall}));
    WorkProgress work = scope.read(mediaSearchWorkProvider(tourId));
    EXPECT_TRUE(work.hasFailed && work.message.startsWith("The search around Hall failed: ")) << work.message;
    resultOf(media().fetchEmailsForAllOutlets());
    work = scope.read(mediaContactWorkProvider(tourId));
    EXPECT_TRUE(work.hasFailed && work.message.startsWith("Found 0 of 1 email address. 1 could not be looked up: "))
        << work.message;
    EXPECT_EQ(names(), QStringList("Courier"));
    EXPECT_FALSE(tour().savedMedia.first()->email);
}

TEST_F(LocalMediaTest, TheProgramMayEndMeanwhile) {
    addToCampaign({{.name = "Courier", .type = "Newspaper"}});
    service.fail(endpoint, {.held = true});
    (void)search({hall, club});
    (void)media().fetchEmailsForAllOutlets();
    ASSERT_TRUE(runUntil([this] { return service.held() == 3; }));
}

} // namespace
