#include "core/platform/folders.h"

#include "core/platform/make_own_folder.h"

#include <QDir>
#include <QStandardPaths>

#ifdef Q_OS_UNIX
#include <sys/stat.h>
#include <unistd.h>
#endif

bool makePrivateFolder(const QString &path) {
#ifdef Q_OS_UNIX
    const QByteArray name = QFile::encodeName(path);
    struct stat found{};
    mkdir(name.constData(), S_IRWXU);
    return lstat(name.constData(), &found) == 0 && S_ISDIR(found.st_mode) && found.st_uid == getuid() &&
           (found.st_mode & (S_IRWXG | S_IRWXO)) == 0;
#else
    return QDir().mkpath(path);
#endif
}

void closeOwnFolders(const Folders &folders) {
    QDir().mkpath(folders.documents); // is the user's, with his usual rights
    makeOwnFolder(folders.temporary); // before the web view does, which leaves it open
    QStringList own{folders.applicationData, folders.temporary};
    for (const char *name : {"tours", "velquarin", "velquarin_contracts", "signatures"})
        own << folders.documents + '/' + name;
    for (const QString &folder : own)
        QFile::setPermissions(folder, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
}

Folders systemFolders(Ref &) {
    const QString temporary = QStandardPaths::writableLocation(QStandardPaths::CacheLocation),
                  runtime = QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation);
    return {.documents = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation),
            .temporary = temporary,
            .applicationData = QStandardPaths::writableLocation(QStandardPaths::AppDataLocation),
            .runtime = runtime.isEmpty() ? temporary : runtime};
}
