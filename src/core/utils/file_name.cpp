#include "core/utils/file_name.h"

#include <QRegularExpression>

QString fileNamePart(QString text, const QString &replacement, int mostBytes) {
    // The last ones turn a name around: "gnp.exe" would read as "exe.png".
    static const QRegularExpression forbidden(R"([\\/:*?"<>|\x00-\x1f]|[\x{202A}-\x{202E}\x{2066}-\x{2069}])");
    text.truncate(mostBytes); // what was pasted may be a book
    text.replace(forbidden, replacement);
    while (text.toUtf8().size() > mostBytes || (!text.isEmpty() && text.back().isHighSurrogate())) text.chop(1);
    return text;
}
