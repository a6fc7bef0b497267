#include "core/platform/folders.h"

#include "core/platform/atomic_file.h"

#include <QDir>
#include <QTemporaryDir>
#include <gtest/gtest.h>

#include <unistd.h>

TEST(Folders, NobodyElseReadsTemporaryFiles) {
    Scope scope;
    const QFileInfo temporary(scope.read(foldersProvider).temporary);
    EXPECT_TRUE(temporary.isDir() && temporary.isWritable());
    EXPECT_FALSE(temporary.permissions() &
                 (QFile::ReadGroup | QFile::WriteGroup | QFile::ReadOther | QFile::WriteOther));
}

TEST(Folders, AnotherUserWhoTakesTheNameDoesNotMakeEachStartLeaveAFolderBehind) {
    const QTemporaryDir disk, runtime;
    ASSERT_TRUE(QFile::link(runtime.path(), disk.filePath("velquarin-" + QString::number(getuid()))));
    qputenv("TMPDIR", disk.path().toUtf8());
    qputenv("XDG_RUNTIME_DIR", runtime.path().toUtf8());
    Scope first, second;
    const QString temporary = first.read(foldersProvider).temporary;
    EXPECT_TRUE(temporary.startsWith(runtime.path() + '/'));
    EXPECT_EQ(second.read(foldersProvider).temporary, temporary);
    qunsetenv("TMPDIR");
    qunsetenv("XDG_RUNTIME_DIR");
}

TEST(Folders, NobodyElseReadsTheProgramsFiles) {
    constexpr auto others = QFile::ReadGroup | QFile::ExeGroup | QFile::ReadOther | QFile::ExeOther;
    const QTemporaryDir disk;
    const Folders folders{.documents = disk.filePath("documents"), .applicationData = disk.filePath("data")};
    const QDir documents(folders.documents);
    for (const QString &old :
         {documents.filePath("tours/1/old"), documents.filePath("velquarin"), folders.applicationData})
        ASSERT_TRUE(QDir().mkpath(old));
    closeOwnFolders(folders);
    writeFileAtomically(documents.filePath("signatures/new.png"), "x");
    for (const QString &own : {documents.filePath("tours"), documents.filePath("velquarin"),
                               documents.filePath("signatures"), folders.applicationData})
        EXPECT_FALSE(QFile::permissions(own) & others) << own;

    QFile usual(documents.filePath("usual"));
    ASSERT_TRUE(usual.open(QIODevice::WriteOnly));
    writeFileAtomically(documents.filePath("Rider.pdf"), "what the user saves elsewhere");
    EXPECT_EQ(QFile::permissions(documents.filePath("Rider.pdf")), usual.permissions());
    EXPECT_TRUE(QFile::permissions(folders.documents) & others);
}
