#include "core/platform/shared_temporary_folder.h"

#include "core/platform/folders.h"

#include <QStandardPaths>

#ifdef Q_OS_UNIX
#include <unistd.h>
#endif

QString sharedTemporaryFolder() {
    using Place = QStandardPaths::StandardLocation;
#ifdef Q_OS_UNIX
    for (const Place place : {Place::TempLocation, Place::RuntimeLocation})
        if (const QString shared = QStandardPaths::writableLocation(place); !shared.isEmpty())
            if (const QString own = QString("%1/velquarin-%2").arg(shared).arg(getuid()); makePrivateFolder(own))
                return own;
    return {};
#else
    return QStandardPaths::writableLocation(Place::TempLocation);
#endif
}
