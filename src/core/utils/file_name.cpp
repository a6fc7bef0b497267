#include "core/utils/file_name.h"

#include <QRegularExpression>

QString fileNamePart(QString text, const QString &replacement) {
    static const QRegularExpression forbidden(R"([\\/:*?"<>|\x00-\x1f])");
    return text.replace(forbidden, replacement);
}
