#include "features/mail/domain/mail_report.h"

#include "core/utils/formatters.h"

QString MailReport::summary() const {
    const qsizetype all = sent.size() + uncertain.size() + unsent.size();
    QString text = QString("Finished! Sent %1 of %2.").arg(sent.size()).arg(counted(all, "email"));
    if (!uncertain.isEmpty()) text += QString(" %1 may have been sent.").arg(uncertain.size());
    return text;
}
