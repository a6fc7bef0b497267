#include "core/platform/archive.h"

#include "core/platform/make_own_folder.h"
#include "core/platform/platform_error.h"

#include <QDir>
#include <QDirIterator>
#include <QFileInfo>
#include <QStorageInfo>

#include <quazip.h>
#include <quazipfile.h>
#include <quazipfileinfo.h>

namespace {

constexpr qint64 atOnce = 1 << 20;

void copy(QIODevice &from, QIODevice &to, const QString &name) {
    while (!from.atEnd()) {
        const QByteArray part = from.read(atOnce);
        if (part.isEmpty() && !from.atEnd()) throw PlatformError(name + ": " + from.errorString());
        if (to.write(part) != part.size()) throw PlatformError(name + ": " + to.errorString());
    }
}

// As this machine takes the path; nothing when it leads out of the folder.
QString pathIn(const QString &folder, const QString &entry) {
    const QString path = QDir::cleanPath(folder + "/" + QString(entry).replace('\\', '/'));
    return path.startsWith(folder + "/") ? path : QString();
}

// As the archive says it; no entry gives more than that.
quint64 unpackedSize(const QuaZip &zip) {
    quint64 size = 0;
    for (const QuaZipFileInfo64 &entry : zip.getFileInfoList64()) {
        if (entry.uncompressedSize > std::numeric_limits<quint64>::max() - size) return entry.uncompressedSize;
        size += entry.uncompressedSize;
    }
    return size;
}

} // namespace

void packFolder(const QString &folder, const QString &archive, const QString &comment) {
    QuaZip zip(archive);
    zip.setUtf8Enabled(true);
    zip.setComment(comment);
    if (!zip.open(QuaZip::mdCreate)) throw PlatformError(archive + ": it can't be written");
    const QDir root(folder);
    QDirIterator entries(folder, QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot,
                         QDirIterator::Subdirectories | QDirIterator::FollowSymlinks);
    while (entries.hasNext()) {
        const QString path = entries.next(), name = root.relativeFilePath(path);
        if (name.endsWith(".tmp")) continue; // being written
        const bool isFolder = entries.fileInfo().isDir();
        QuaZipFile entry(&zip);
        if (!entry.open(QIODevice::WriteOnly, QuaZipNewInfo(isFolder ? name + "/" : name, path)))
            throw PlatformError(name + ": " + entry.errorString());
        QFile file(path);
        if (!isFolder) {
            if (!file.open(QIODevice::ReadOnly)) throw PlatformError(path + ": " + file.errorString());
            copy(file, entry, name);
        }
        entry.close();
        if (entry.getZipError() != ZIP_OK) throw PlatformError(archive + ": it can't be written");
    }
    zip.close();
    if (zip.getZipError() != ZIP_OK) throw PlatformError(archive + ": it can't be written");
}

QString unpackInto(const QString &archive, const QString &folder) {
    if (!makeOwnFolder(folder)) throw PlatformError(folder + ": it can't be made");
    return unpackInto(archive, folder, quint64(std::max<qint64>(0, QStorageInfo(folder).bytesAvailable())));
}

QString unpackInto(const QString &archive, const QString &folder, quint64 room) {
    const QString root = QDir::cleanPath(QDir(folder).absolutePath());
    QuaZip zip(archive);
    if (!zip.open(QuaZip::mdUnzip)) throw PlatformError(archive + ": this is no archive");
    if (unpackedSize(zip) > room) throw PlatformError(archive + ": the disk has no room for what it holds");
    if (!makeOwnFolder(root)) throw PlatformError(root + ": it can't be made");
    for (bool more = zip.goToFirstFile(); more; more = zip.goToNextFile()) {
        const QString name = zip.getCurrentFileName(), path = pathIn(root, name);
        if (path.isEmpty()) continue;
        const bool isFolder = name.endsWith('/');
        if (!makeOwnFolder(isFolder ? path : QFileInfo(path).path())) throw PlatformError(path + ": it can't be made");
        if (isFolder) continue;
        QuaZipFile entry(&zip);
        QFile file(path);
        if (!entry.open(QIODevice::ReadOnly)) throw PlatformError(name + ": it is damaged");
        if (!file.open(QIODevice::WriteOnly)) throw PlatformError(path + ": " + file.errorString());
        copy(entry, file, name);
        entry.close();
        if (entry.getZipError() != UNZ_OK) throw PlatformError(name + ": it is damaged");
        if (!file.flush()) throw PlatformError(path + ": " + file.errorString());
    }
    if (zip.getZipError() != UNZ_OK) throw PlatformError(archive + ": it is damaged");
    return zip.getComment();
}
