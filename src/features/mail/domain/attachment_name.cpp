#include "features/mail/domain/attachment_name.h"

#include "core/utils/file_name.h"

#include <QMimeDatabase>

QString attachmentName(const MailAttachment &file) {
    static const QRegularExpression dots("^[.\\s]+");
    const QString last = QString(file.filename).replace('\\', '/').section('/', -1);
    QString name = fileNamePart(QString(last).remove(dots)).trimmed();
    if (name.isEmpty()) name = "Attachment";

    const QMimeDatabase types;
    const QString pdf = "application/pdf", byName = types.mimeTypeForFile(name, QMimeDatabase::MatchExtension).name();
    if (file.mimeType == pdf) return byName == pdf ? name : name + ".pdf";
    if (byName.startsWith("image/")) return name;
    const QString ending = types.mimeTypeForName(file.mimeType).preferredSuffix();
    return name + '.' + (ending.isEmpty() ? "png" : ending);
}
