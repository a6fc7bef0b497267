#include "core/utils/file_name.h"

#include <QRegularExpression>

QString fileNamePart(QString text, const QString &replacement) {
    static const QRegularExpression forbidden(R"([\\/:*?"<>|\x00-\x1f])");
    text.replace(forbidden, replacement);
    constexpr int mostBytes = 150; // names have 255, and more is written around this part
    while (text.toUtf8().size() > mostBytes) text.chop(1);
    return text;
}
