#include "features/tours/data/tour_tree_swap.h"

#include "support/two_machines.h"

namespace {

class TourTreeSwapTest : public TwoMachines {
protected:
    QString tree() const { return studio.file("tours"); }
    void addTour(const QString &folder, const QString &id) const {
        writeFileAtomically(tree() + "/" + folder + "/" + id + "/tour.json", R"({"name":"x","invoices":[]})");
    }
    QStringList toursOf(const QString &user) const {
        return QDir(tree() + "/" + user).entryList(QDir::Dirs | QDir::NoDotAndDotDot);
    }
};

} // namespace

TEST_F(TourTreeSwapTest, ASwapThatWasCutShortIsCarriedOut) {
    addTour("1.former", "old"), addTour("1.ready", "new"); // between the two renames
    addTour("2", "old"), addTour("2.incoming", "half");    // while unpacking
    addTour("3", "new"), addTour("3.former", "old");       // before the old ones were given up
    addTour("4", "new"), addTour("4.gone", "half");        // while the old ones were deleted
    addTour("5.ready", "new");                             // for a user without tours
    addTour("6.former", "old");
    QStringList unfinished = TourTreeSwap::carryOutInterrupted(tree());
    unfinished.sort();
    EXPECT_EQ(unfinished, QStringList({"1", "3", "5"}));
    for (const QString &user : unfinished) TourTreeSwap(tree(), user).finish();
    for (const char *user : {"1", "3", "4", "5"}) EXPECT_EQ(toursOf(user), QStringList("new")) << user;
    for (const char *user : {"2", "6"}) EXPECT_EQ(toursOf(user), QStringList("old")) << user;
    EXPECT_EQ(toursOf("").size(), 6);
}

TEST_F(TourTreeSwapTest, WhatCantBePutInPlaceLeavesTheOldTours) {
    addTour("1", "old"), addTour("1.incoming", "new");
    addTour("1.ready", "in the way");
    const TourTreeSwap swap(tree(), "1");
    EXPECT_THROW(swap.carryOut(), FileError);
    EXPECT_EQ(toursOf("1"), QStringList("old"));
}

TEST_F(TourTreeSwapTest, ARestoreSucceedsAsAWholeOrNotAtAll) {
    const QString id = newTour(studio, "Old"), other = newTour(studio, "Deleted");
    studio.upload(id);
    EXPECT_TRUE(resultOf(studio.tours->deleteTour(studio.userId(), other)));
    studio.isOnline = false;
    studio.change(id, renamed("Unsent"));
    const TourTreeSwap swap(tree(), studio.userId());
    const auto restore = [&](int filesLeft) {
        addTour(studio.userId() + ".incoming", other);
        const FullDisk disk(filesLeft);
        try {
            resultOf(studio.tours->replaceTours(studio.userId(), {other}, swap));
            return true;
        } catch (const FileError &) {
            return false;
        }
    };
    const auto expectNothingChanged = [&] {
        for (int start = 0; start < 2; ++start) {
            if (start) studio.restart();
            resultOf(studio.tours->processPendingSyncs());
            ASSERT_TRUE(studio.tour(id));
            EXPECT_EQ(studio.tour(id)->name, "Unsent");
            EXPECT_FALSE(studio.tour(other));
        }
    };
    writeFileAtomically(tree() + "/" + studio.userId() + ".gone", "in the way of the last step");
    EXPECT_FALSE(restore(100));
    expectNothingChanged();
    QFile::remove(tree() + "/" + studio.userId() + ".gone");

    bool isRestored = false;
    for (int files = 0; !isRestored; ++files) {
        SCOPED_TRACE(files);
        isRestored = restore(files);
        if (!isRestored) expectNothingChanged();
    }
    studio.restart();
    EXPECT_FALSE(studio.tour(id));
    EXPECT_TRUE(studio.tour(other));
}

TEST_F(TourTreeSwapTest, RestoredToursGoUpAfterACrashAlthoughTheyWereDeleted) {
    const QString id = newTour(studio, "Back again");
    studio.upload(id);
    const TourTreeSwap swap(tree(), studio.userId());
    ASSERT_TRUE(QDir().rename(tree() + "/" + studio.userId(), swap.incoming()));
    EXPECT_TRUE(resultOf(studio.tours->deleteTour(studio.userId(), id)));
    studio.synchronise();
    ASSERT_FALSE(uploaded(id));

    writeFileAtomically(studio.file("velquarin/pending_syncs.json"),
                        Json(QStringList(studio.userId() + "|" + id)).toUtf8());
    swap.carryOut();
    studio.restart();
    studio.synchronise();
    ASSERT_TRUE(studio.tour(id));
    EXPECT_EQ(uploaded(id)->name, "Back again");
}
