#include "features/tours/data/kept_copy.h"

#include "core/platform/atomic_file.h"
#include "core/platform/json_file.h"

#include <QFile>

KeptCopy KeptCopy::read(const QString &path) {
    const JsonFile stored = JsonFile::read(path);
    return {stored.content[u"kept"].map(), stored.content[u"sent"].map()};
}

void KeptCopy::write(const QString &path) const {
    writeFileAtomically(path, Json(JsonObject{{"kept", kept}, {"sent", sent}}).toUtf8());
}

void KeptCopy::remove(const QString &path) { QFile::remove(path); }
