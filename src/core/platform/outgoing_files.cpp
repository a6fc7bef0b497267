#include "core/platform/outgoing_files.h"

#include "core/async/on_worker.h"
#include "core/platform/atomic_file.h"
#include "core/values/ids.h"

#include <QDateTime>
#include <QDir>

namespace {

constexpr int daysKept = 7;

void deleteOldFiles(const QString &path) {
    const QDateTime now = QDateTime::currentDateTimeUtc();
    const QDir all(path);
    for (const QFileInfo &folder : all.entryInfoList(QDir::Dirs | QDir::NoDotAndDotDot | QDir::NoSymLinks)) {
        for (const QFileInfo &file : QDir(folder.filePath()).entryInfoList(QDir::Files | QDir::Hidden | QDir::System))
            if (file.lastModified().daysTo(now) >= daysKept) QFile::remove(file.filePath());
        all.rmdir(folder.fileName()); // once it is empty
    }
}

} // namespace

Task<QString> OutgoingFiles::write(QString name, QByteArray content) {
    const QString path = folder + '/' + randomUuid() + '/' + name;
    return onWorker([=] {
        writeFileAtomically(path, content);
        return path;
    });
}

Task<> OutgoingFiles::deleteOld() {
    return onWorker([folder = folder] { deleteOldFiles(folder); });
}

std::shared_ptr<OutgoingFiles> makeOutgoingFiles(Ref &ref) {
    return std::make_shared<OutgoingFiles>(ref.read(foldersProvider).temporary + "/outgoing");
}
