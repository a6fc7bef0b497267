#include "core/platform/atomic_file.h"

#include "core/platform/make_own_folder.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>

#include <cerrno>
#include <filesystem>

#ifdef Q_OS_UNIX
#include <fcntl.h>
#include <unistd.h>
#endif

namespace {

bool syncToDisk(const QFile &file) {
#ifdef Q_OS_UNIX
    return fsync(file.handle()) == 0;
#else
    return true;
#endif
}

QString writeAndSync(QFile &file, const QByteArray &content) { // what went wrong
    if (!file.open(QIODevice::WriteOnly | QIODevice::Truncate)) return file.errorString();
    errno = 0; // Qt doesn't know why a file was written only in part
    if (file.write(content) != content.size() || !file.flush())
        return errno ? qt_error_string(errno) : file.errorString();
    return syncToDisk(file) ? QString() : qt_error_string(errno);
}

QString move(const QString &from, const QString &to) {
    std::error_code failure;
    std::filesystem::rename(QFileInfo(from).filesystemFilePath(), QFileInfo(to).filesystemFilePath(), failure);
    return failure ? QString::fromStdString(failure.message()) : QString();
}

} // namespace

std::function<void(const QString &path)> beforeFileWrite = [](const QString &) {};

void syncFolder(const QString &folder) {
#ifdef Q_OS_UNIX
    const int place = ::open(QFile::encodeName(folder).constData(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (place < 0) return;
    fsync(place); // some file systems know no such thing
    ::close(place);
#endif
}

void writeFileAtomically(const QString &path, const QByteArray &content) {
    beforeFileWrite(path);
    if (!makeOwnFolder(QFileInfo(path).path())) throw FileError(path + ": its folder can't be made");
    QFile file(path + ".tmp");
    QString failure = writeAndSync(file, content);
    file.close();
    if (failure.isEmpty()) failure = move(file.fileName(), path);
    if (failure.isEmpty()) return syncFolder(QFileInfo(path).path());
    file.remove();
    throw FileError(path + ": " + failure);
}
