#include "core/platform/folders.h"

#include <QDir>
#include <QStandardPaths>
#include <QTemporaryDir>

#ifdef Q_OS_UNIX
#include <sys/stat.h>
#include <unistd.h>
#endif

namespace {

// The system's folder for temporary files is open to everybody on the machine; documents and logs are not for
// everybody.
QString privateTemporaryFolder() {
    const QString shared = QStandardPaths::writableLocation(QStandardPaths::TempLocation);
#ifdef Q_OS_UNIX
    // Another user may have taken the name in the first place.
    for (const QString &place : {shared, QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation)})
        if (const QString own = QString("%1/velquarin-%2").arg(place).arg(getuid());
            !place.isEmpty() && makePrivateFolder(own))
            return own;
    QTemporaryDir other(shared + "/velquarin-XXXXXX");
    other.setAutoRemove(false);
    return other.path();
#else
    return shared;
#endif
}

} // namespace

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
    QStringList own{folders.applicationData};
    for (const char *name : {"tours", "velquarin", "velquarin_contracts", "signatures"})
        own << folders.documents + '/' + name;
    for (const QString &folder : own)
        QFile::setPermissions(folder, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
}

Folders systemFolders(Ref &) {
    const QString temporary = privateTemporaryFolder(),
                  runtime = QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation);
    return {.documents = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation),
            .temporary = temporary,
            .applicationData = QStandardPaths::writableLocation(QStandardPaths::AppDataLocation),
            .runtime = runtime.isEmpty() ? temporary : runtime};
}
