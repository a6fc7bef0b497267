#include "features/settings/application/backup_service.h"

#include "core/platform/archive.h"
#include "core/platform/atomic_file.h"
#include "core/platform/platform_error.h"
#include "features/settings/application/cache_service.h"
#include "features/tours/data/tour_tree_swap.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "features/tours/providers/workspace_providers.h"
#include "support/scope_fixture.h"

#include <quazip.h>
#include <quazipfile.h>

using namespace local_service;

namespace {

class BackupTest : public ScopeFixture {
protected:
    BackupTest() { scope.read(tourListProvider); }
    void signInAndSync() {
        signIn(secondOwnerEmail);
        ASSERT_TRUE(
            runUntil([this] { return !scope.read(isInitialSyncingProvider) && !scope.read(isSyncingProvider); }));
    }
    QString toursFolder() { return machine.folders.documents + "/tours"; }
    QString treeFolder() { return toursFolder() + "/" + scope.read(signedInUserIdProvider); }
    QString chosen(const QString &name) {
        const QString path = machine.folders.applicationData + "/" + name;
        QDir().mkpath(machine.folders.applicationData);
        machine.fileDialogs->chosen = {path};
        return path;
    }
    bool backUp() { return resultOf(scope.read(backupServiceProvider)->createBackup()); }
    bool restore() { return resultOf(scope.read(backupServiceProvider)->restoreBackup()); }
    QStringList names() {
        QStringList names;
        for (const auto &tour : scope.read(tourListProvider).value()) names << tour->name;
        names.sort();
        return names;
    }
};

} // namespace

TEST_F(BackupTest, ARestoredTourIsBackAndGoesUpAlthoughItWasDeleted) {
    signInAndSync();
    auto &list = scope.notifier(tourListProvider);
    const auto created = resultOf(list.createTour({{"name", "Kept"}}));
    ASSERT_TRUE(created);
    chosen("mine.vqbackup");
    ASSERT_TRUE(backUp());
    EXPECT_EQ(machine.fileDialogs->saves.first().name, "velquarin_backup_20260301_120000.vqbackup");
    EXPECT_TRUE(QDir(machine.folders.temporary).isEmpty());

    EXPECT_TRUE(resultOf(list.deleteTour(created.tour->id)));
    ASSERT_TRUE(runUntil([&] { return !service.state.tour(created.tour->id); }));
    EXPECT_FALSE(names().contains("Kept"));
    scope.write(activeTourIdProvider, "x");
    ASSERT_TRUE(restore());
    EXPECT_TRUE(names().contains("Kept"));
    EXPECT_EQ(scope.read(activeTourIdProvider), "");
    EXPECT_TRUE(runUntil([&] { return service.state.tour(created.tour->id) != nullptr; }));
    resultOf(list.syncAllData());
    EXPECT_TRUE(names().contains("Kept"));
}

TEST_F(BackupTest, ADamagedArchiveLeavesTheTours) {
    signInAndSync();
    const QStringList before = names();
    const QString path = chosen("mine.vqbackup");
    ASSERT_TRUE(backUp());
    QFile archive(path);
    ASSERT_TRUE(archive.open(QIODevice::ReadOnly));
    const QByteArray whole = archive.readAll();
    QByteArray changed = whole;
    changed.replace(whole.size() / 3, 200, QByteArray(200, 'x'));
    for (const QByteArray &damaged : {whole.left(whole.size() / 2), changed, QByteArray("no archive")}) {
        writeFileAtomically(path, damaged);
        EXPECT_FALSE(restore());
        EXPECT_EQ(names(), before);
    }
    QDir().mkpath(machine.folders.applicationData + "/empty/folder");
    packFolder(machine.folders.applicationData + "/empty", path);
    EXPECT_FALSE(restore()) << "an archive without tours";
    EXPECT_TRUE(QFile::exists(treeFolder()));
}

TEST_F(BackupTest, NobodySignedInRestoresNothing) {
    EXPECT_THROW(restore(), PlatformError);
    EXPECT_FALSE(backUp());
    EXPECT_TRUE(machine.fileDialogs->opens.isEmpty());
}

TEST_F(BackupTest, ASwapThatWasCutShortIsFinished) {
    const auto tour = [this](const QString &folder, const QString &id) {
        writeFileAtomically(toursFolder() + "/" + folder + "/" + id + "/tour.json", R"({"name":"x","invoices":[]})");
    };
    const auto toursOf = [this](const QString &user) {
        return QDir(toursFolder() + "/" + user).entryList(QDir::Dirs | QDir::NoDotAndDotDot);
    };
    tour("1.former", "old"), tour("1.ready", "new"); // between the two renames
    tour("2", "old"), tour("2.incoming", "half");    // while unpacking
    tour("3", "new"), tour("3.former", "old");       // before the old ones were removed
    tour("4.former", "old");
    EXPECT_EQ(TourTreeSwap::finishInterrupted(toursFolder()), QStringList("1"));
    EXPECT_EQ(toursOf("1"), QStringList("new"));
    EXPECT_EQ(toursOf("2"), QStringList("old"));
    EXPECT_EQ(toursOf("3"), QStringList("new"));
    EXPECT_EQ(toursOf("4"), QStringList("old"));
    EXPECT_EQ(toursOf("").size(), 4);
}

TEST_F(BackupTest, EntriesCannotLeaveTheFolder) {
    const QString path = chosen("evil.zip"), folder = machine.folders.applicationData + "/in/here";
    QuaZip zip(path);
    ASSERT_TRUE(zip.open(QuaZip::mdCreate));
    for (const char *name : {"../out.txt", "a/../../out.txt", "..\\out.txt", "in.txt"}) {
        QuaZipFile entry(&zip);
        ASSERT_TRUE(entry.open(QIODevice::WriteOnly, QuaZipNewInfo(name)));
        entry.write("x");
    }
    zip.close();
    unpackInto(path, folder);
    EXPECT_EQ(QDir(folder).entryList(QDir::Files), QStringList("in.txt"));
    EXPECT_FALSE(QFile::exists(machine.folders.applicationData + "/in/out.txt"));
}

TEST_F(BackupTest, ClearingCachesKeepsWhatAnybodyWrote) {
    signInAndSync();
    const QString folder = treeFolder() + "/" + scope.read(tourListProvider).value().first()->id;
    writeFileAtomically(folder + "/venue_cache.json", "{}");
    writeFileAtomically(folder + "/data/Artist.csv", "Venue\nx");
    writeFileAtomically(folder + "/contracts/rider.pdf", "x");
    resultOf(scope.read(cacheServiceProvider)->clearAllCache());
    EXPECT_FALSE(QFile::exists(folder + "/venue_cache.json"));
    EXPECT_FALSE(QFile::exists(folder + "/data"));
    EXPECT_TRUE(QFile::exists(folder + "/contracts/rider.pdf"));
    EXPECT_FALSE(names().isEmpty());
}
