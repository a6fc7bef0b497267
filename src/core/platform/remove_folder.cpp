#include "core/platform/remove_folder.h"

#include <QDir>
#include <QFileInfo>

bool removeFolder(const QString &path) {
    const QString folder = QDir::cleanPath(path); // a link with a slash behind it looks like what it points to
    if (!QDir::isAbsolutePath(folder) || QDir(folder).isRoot() || QFileInfo(folder).isSymLink()) return false;
    return QDir(folder).removeRecursively();
}
