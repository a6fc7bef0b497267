#include "core/platform/folders.h"

#include "core/platform/atomic_file.h"
#include "core/platform/shared_temporary_folder.h"

#include <QDir>
#include <QTemporaryDir>
#include <gtest/gtest.h>

#include <unistd.h>

TEST(Folders, NobodyElseWritesWhereDocumentsWait) {
    const QTemporaryDir home;
    qputenv("XDG_CACHE_HOME", home.path().toUtf8());
    const Folders folders = Scope().read(foldersProvider);
    qunsetenv("XDG_CACHE_HOME");
    EXPECT_TRUE(folders.temporary.startsWith(home.path() + '/'));
}

TEST(Folders, ASharedPlaceThatAnotherUserTakesIsLeftToHim) {
    const QTemporaryDir disk, runtime;
    qputenv("TMPDIR", disk.path().toUtf8());
    qputenv("XDG_RUNTIME_DIR", runtime.path().toUtf8());
    const QString own = disk.filePath("velquarin-" + QString::number(getuid()));
    EXPECT_EQ(sharedTemporaryFolder(), own);
    ASSERT_TRUE(QDir().rmdir(own)); // the system deletes what nobody used for days
    ASSERT_TRUE(QFile::link(runtime.path(), own));
    EXPECT_TRUE(sharedTemporaryFolder().startsWith(runtime.path() + '/'));
    if (getuid() == 0) { // which may play another user
        ASSERT_TRUE(QFile::remove(own) && QDir().mkdir(own, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner));
        ASSERT_EQ(chown(own.toUtf8().constData(), 65534, 65534), 0);
        EXPECT_TRUE(sharedTemporaryFolder().startsWith(runtime.path() + '/'));
    }
    qunsetenv("TMPDIR");
    qunsetenv("XDG_RUNTIME_DIR");
}

TEST(Folders, NobodyElseReadsTheProgramsFiles) {
    constexpr auto others = QFile::ReadGroup | QFile::ExeGroup | QFile::ReadOther | QFile::ExeOther;
    const QTemporaryDir disk;
    const Folders folders{.documents = disk.filePath("documents"),
                          .temporary = disk.filePath("cache"),
                          .applicationData = disk.filePath("data")};
    const QDir documents(folders.documents);
    for (const QString &old :
         {documents.filePath("tours/1/old"), documents.filePath("velquarin"), folders.applicationData})
        ASSERT_TRUE(QDir().mkpath(old));
    closeOwnFolders(folders);
    writeFileAtomically(documents.filePath("signatures/new.png"), "x");
    for (const QString &own : {documents.filePath("tours"), documents.filePath("velquarin"),
                               documents.filePath("signatures"), folders.applicationData, folders.temporary})
        EXPECT_FALSE(QFile::permissions(own) & others) << own;

    QFile usual(documents.filePath("usual"));
    ASSERT_TRUE(usual.open(QIODevice::WriteOnly));
    writeFileAtomically(documents.filePath("Rider.pdf"), "what the user saves elsewhere");
    EXPECT_EQ(QFile::permissions(documents.filePath("Rider.pdf")), usual.permissions());
    EXPECT_TRUE(QFile::permissions(folders.documents) & others);
}
