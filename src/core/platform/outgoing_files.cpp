#include "core/platform/outgoing_files.h"

#include "core/async/on_worker.h"
#include "core/platform/atomic_file.h"
#include "core/platform/remove_folder.h"
#include "core/values/ids.h"

#include <QDir>

namespace {

constexpr qint64 keptFor = std::chrono::milliseconds(std::chrono::days(7)).count();

// Each file's own folder is called after the time at which it was made.
void deleteOldFiles(const QString &folder, qint64 now) {
    if (folder.isEmpty()) return;
    const QDir all(folder);
    for (const QString &name : all.entryList(QDir::Dirs | QDir::NoDotAndDotDot | QDir::NoSymLinks)) {
        bool isOurs = false;
        const qint64 madeAt = name.section('-', 0, 0).toLongLong(&isOurs);
        if (isOurs && std::abs(now - madeAt) >= keptFor) removeFolder(all.filePath(name));
    }
}

// Disks take 255 bytes, of which some are needed while it is written.
QString shortened(QString name) {
    const QString ending = QFileInfo(name).suffix().left(20);
    while (name.toUtf8().size() > 240) name = name.chopped(ending.size() + 2) + '.' + ending;
    return name;
}

} // namespace

QString OutgoingFiles::freePath(const QString &name) const {
    if (folder.isEmpty()) throw FileError("There is no room for temporary files on this computer.");
    if (!safePathPart(name)) throw FileError("\"" + name + "\" can't be the name of a file.");
    const qint64 now = clock->instant().milliseconds();
    return QString("%1/%2-%3/%4").arg(folder).arg(now).arg(randomUuid(), shortened(name));
}

Task<QString> OutgoingFiles::write(QString name, QByteArray content) {
    const QString path = freePath(name);
    co_await deleteOld();
    co_await onWorker([path, content] { writeFileAtomically(path, content); });
    co_return path;
}

Task<> OutgoingFiles::deleteOld() {
    return onWorker([folder = folder, now = clock->instant().milliseconds()] { deleteOldFiles(folder, now); });
}

std::shared_ptr<OutgoingFiles> makeOutgoingFiles(Ref &ref) {
    const QString temporary = ref.read(foldersProvider).temporary;
    return std::make_shared<OutgoingFiles>(temporary.isEmpty() ? QString() : temporary + "/outgoing",
                                           ref.read(clockProvider));
}
