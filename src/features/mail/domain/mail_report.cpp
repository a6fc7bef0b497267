#include "features/mail/domain/mail_report.h"

#include "core/utils/formatters.h"

QString MailReport::summary() const {
    const qsizetype all = sent.size() + uncertain.size() + unsent.size();
    QString text = QString("Finished! Sent %1 of %2.").arg(sent.size()).arg(counted(all, "email"));
    if (!uncertain.isEmpty()) text += QString(" %1 may have been sent.").arg(uncertain.size());
    return text;
}

QList<MailItem> MailReport::rest() const {
    QList<MailItem> rest;
    for (const Unsent &each : unsent)
        if (each.isOpen) rest << each.item;
    return rest;
}
