#include "core/platform/make_own_folder.h"

#include <QDir>
#include <QFileInfo>

bool makeOwnFolder(const QString &path) {
    const QFileInfo folder(path);
    if (path.isEmpty() || folder.isDir()) return !path.isEmpty();
    constexpr auto ownerOnly = QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner;
    if (!makeOwnFolder(folder.path())) return false;
    return QDir().mkdir(path, ownerOnly) || QFileInfo(path).isDir(); // another thread may have been faster
}
