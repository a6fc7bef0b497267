#include "app/running_instance.h"

#include "core/async/on_worker.h"
#include "core/platform/atomic_file.h"
#include "core/platform/folders.h"
#include "support/run_loop.h"

#include <QTemporaryDir>
#include <QWidget>

#include <gtest/gtest.h>

TEST(RunningInstance, ASecondOneOnTheSameDataShowsTheWindowOfTheFirst) {
    const QTemporaryDir disk;
    const auto folders = [&disk](const QString &user) {
        return Folders{.documents = disk.filePath(user), .runtime = disk.path()};
    };
    const auto isOnly = [&folders](const QString &user) {
        return resultOf(onWorker([its = folders(user)] { return RunningInstance(its).isOnly(); }));
    };
    {
        QWidget window;
        window.showMinimized();
        RunningInstance first(folders("mara"));
        ASSERT_TRUE(first.isOnly());
        first.showWhenAsked(&window);
        EXPECT_FALSE(isOnly("mara"));
        EXPECT_FALSE(window.isMinimized());
        EXPECT_TRUE(isOnly("tomas"));
    }
    EXPECT_TRUE(isOnly("mara"));
}

TEST(RunningInstance, AnotherOneThatDoesNotAnswerIsToldOf) {
    const QTemporaryDir disk;
    RunningInstance first({.documents = disk.path(), .runtime = disk.path()}); // hangs, or has another session's folder
    ASSERT_TRUE(first.isOnly());
    RunningInstance second({.documents = disk.path(), .runtime = disk.path()});
    EXPECT_FALSE(second.isOnly());
    EXPECT_TRUE(second.problem().contains("stopped responding"));
}

TEST(RunningInstance, WhoStartsItInAnotherSessionIsToldWhereItIsOpen) {
    const QTemporaryDir disk;
    const Folders folders{.documents = disk.path(), .runtime = disk.path()};
    const QByteArray before = qgetenv("DISPLAY");
    qputenv("DISPLAY", ":7");
    QWidget window;
    window.showMinimized();
    RunningInstance first(folders);
    ASSERT_TRUE(first.isOnly());
    first.showWhenAsked(&window);
    const auto problem = [&folders](const QByteArray &display) {
        return resultOf(onWorker([folders, display] {
            RunningInstance second(folders);
            qputenv("DISPLAY", display);
            EXPECT_FALSE(second.isOnly());
            qputenv("DISPLAY", ":7");
            return second.problem();
        }));
    };
    EXPECT_TRUE(problem(":8").contains("on display :7"));
    EXPECT_TRUE(window.isMinimized()) << "nobody sits there";
    EXPECT_EQ(problem(":7.0"), "");
    EXPECT_FALSE(window.isMinimized());
    qputenv("DISPLAY", before);
}

TEST(RunningInstance, ALockThatNobodyHoldsKeepsNobodyOut) {
    const QTemporaryDir disk;
    const Folders folders{.documents = disk.path(), .runtime = disk.path()};
    for (const QByteArray &left :
         {QByteArray(), QByteArray("4711\nvelquarin\nanother-computer\nits-id\nits-start\n")}) {
        writeFileAtomically(disk.filePath("velquarin/running.lock"), left); // by a crash or a synchronised folder
        EXPECT_TRUE(resultOf(onWorker([folders] { return RunningInstance(folders).isOnly(); })));
    }
}
