#include "features/tours/data/venue_files.h"

#include "core/platform/atomic_file.h"
#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_changes.h"
#include "local_service/sample_accounts.h"
#include "support/machine.h"
#include "support/running_service.h"

#include <gtest/gtest.h>

namespace {

class VenueFilesTest : public testing::Test {
protected:
    VenueFilesTest() { tourId = resultOf(machine.tours->createTour(machine.userId(), {{"name", "North"}}))->id; }
    VenueFiles &files() { return machine.tours->venueFiles(); }
    TourKey key() const { return {machine.userId(), tourId}; }
    QString file(const QString &name) { return machine.file("tours/" + machine.userId() + "/" + tourId + "/" + name); }
    QString textOf(const QString &name) {
        QFile stored(file(name));
        return stored.open(QIODevice::ReadOnly) ? QString::fromUtf8(stored.readAll()) : QString();
    }
    QStringList summary() {
        QStringList names;
        for (const auto &venue : resultOf(files().processVenueData(machine.userId(), machine.tour(tourId))))
            names << QStringLiteral("%1 %2").arg(venue->venueName).arg(venue->mentionCount);
        return names;
    }
    static Shared<Venue> venue(const QString &name, const QString &capacity = {}) {
        Venue venue{.venueName = name, .location = "Leeds"};
        if (!capacity.isEmpty()) venue.capacity = capacity;
        return shared(venue);
    }

    RunningService service;
    Machine machine{service, local_service::ownerEmail, std::make_shared<FakeClock>()};
    QString tourId;
};

} // namespace

TEST_F(VenueFilesTest, TablesOfAllArtistsAreSummedUp) {
    writeFileAtomically(file("data/Aurora.csv"),
                        "Venue,Location,Venue ID\nBlue Room,Leeds,\nBlue Room,Leeds,\nodd row\n");
    writeFileAtomically(file("data/Kestrel.csv"), "Venue,Location,Venue ID\nBlue Room,Leeds,\nCellar,York,7");
    writeFileAtomically(file("data/empty.csv"), "Venue");
    EXPECT_EQ(summary(), QStringList({"Blue Room 3", "Cellar 1"}));
    resultOf(files().deleteArtistCsv(key(), "5-kestrel", {"5-kestrel"}));
    EXPECT_EQ(summary(), QStringList({"Blue Room 2"}));
}

TEST_F(VenueFilesTest, WithoutTablesTheWebServiceIsAskedUntilItAnswers) {
    machine.change(tourId, [](Tour tour) { return withSavedVenues(tour, {venue("Blue Room")}); });
    machine.upload(tourId);
    service.fail("GET tours/{}", {.status = 500, .times = 1});
    EXPECT_EQ(summary().size(), 1);
    EXPECT_FALSE(QFileInfo::exists(file("data/SyncedVenues.csv")));
    EXPECT_EQ(summary().size(), 1);
    EXPECT_TRUE(textOf("data/SyncedVenues.csv").contains("Blue Room"));
    service.forgetRequests();
    EXPECT_EQ(summary(), QStringList("Blue Room 0")) << "a list of venues mentions nobody";
    EXPECT_TRUE(service.requests().isEmpty());
}

TEST_F(VenueFilesTest, WhatIsKnownOfAVenueReachesItsTables) {
    resultOf(files().appendVenuesToCsv(key(), "Discovery.csv", {venue("Blue Room")}));
    resultOf(files().saveVenueDiscoveryData(key(), {venue("Blue Room", "300")}));
    EXPECT_TRUE(textOf("data/Discovery.csv").contains("300"));
    EXPECT_EQ(resultOf(files().readTourVenueCache(key())).size(), 1);
}

TEST_F(VenueFilesTest, ATableThatCannotBeReadIsNotWrittenAnew) {
    ASSERT_TRUE(QDir().mkpath(file("data")) && QFile::link("/proc/self/mem", file("data/Discovery.csv")));
    resultOf(files().appendVenuesToCsv(key(), "Discovery.csv", {venue("Blue Room")}));
    EXPECT_TRUE(QFileInfo(file("data/Discovery.csv")).isSymLink()) << "what it held is lost";
}

TEST_F(VenueFilesTest, ChangesOfOneMomentAllReachTheCache) {
    QList<Task<>> changes;
    for (int i = 0; i < 10; ++i) changes << files().updateVenuesInTourCache(key(), {venue(QString::number(i))});
    for (const auto &change : changes) resultOf(change);
    EXPECT_EQ(resultOf(files().readTourVenueCache(key())).size(), 10);
}

TEST_F(VenueFilesTest, ADamagedCacheIsSetAside) {
    writeFileAtomically(file("venue_cache.json"), "{\"a\":");
    resultOf(files().updateVenuesInTourCache(key(), {venue("Blue Room")}));
    EXPECT_EQ(QDir(file("")).entryList({"venue_cache.json.damaged*"}).size(), 1);
    EXPECT_EQ(resultOf(files().readTourVenueCache(key())).size(), 1);
}

TEST_F(VenueFilesTest, TheEndOfTheProgramWaitsForTables) {
    (void)files().appendVenuesToCsv(key(), "Found.csv", {venue("Brudenell")});
    resultOf(machine.tours->written());
    EXPECT_TRUE(textOf("data/Found.csv").contains("Brudenell"));
}
