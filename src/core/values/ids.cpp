#include "core/values/ids.h"

#include <QUuid>

QString randomUuid() { return QUuid::createUuid().toString(QUuid::WithoutBraces); }

bool safePathPart(const QString &text) {
    if (text.isEmpty() || text == "." || text == "..") return false;
    return std::none_of(text.begin(), text.end(),
                        [](QChar c) { return c == '/' || c == '\\' || c == ':' || c.isNull(); });
}
