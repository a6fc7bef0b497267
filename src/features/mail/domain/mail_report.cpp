#include "features/mail/domain/mail_report.h"

QString MailReport::summary() const {
    QString text =
        QString("Finished! Sent %1 of %2 emails.").arg(sent.size()).arg(sent.size() + uncertain.size() + unsent.size());
    if (!uncertain.isEmpty()) text += QString(" %1 may have been sent.").arg(uncertain.size());
    return text;
}
