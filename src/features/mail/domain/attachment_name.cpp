#include "features/mail/domain/attachment_name.h"

#include <QMimeDatabase>

QString attachmentName(const MailAttachment &file) {
    static const QRegularExpression dots("^[.\\s]+");
    QString name = QString(file.filename).replace('\\', '/').section('/', -1).remove(dots).trimmed();
    if (name.isEmpty()) name = "Attachment";

    const QMimeDatabase types;
    const QString pdf = "application/pdf", byName = types.mimeTypeForFile(name, QMimeDatabase::MatchExtension).name();
    if (file.mimeType == pdf) return byName == pdf ? name : name + ".pdf";
    if (byName.startsWith("image/")) return name;
    const QString ending = types.mimeTypeForName(file.mimeType).preferredSuffix();
    return name + '.' + (ending.isEmpty() ? "png" : ending);
}
