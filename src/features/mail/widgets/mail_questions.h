#pragma once
// What the user is asked and told after e-mails were sent.
#include "features/mail/providers/mail_sending.h"

class QWidget;

struct SentQuestion {
    QString text; // "Tick those that you have sent."
    QList<MailItem> items;
    MailRecord record; // told what he says
};

// Which of some e-mails went out: their keys. None when the user leaves it open, to be asked again, or when it could not
// be stored.
Task<std::optional<QStringList>> askWhichWereSent(QWidget *context, SentQuestion question);

// Who got none, and why. True: try again with them.
Task<bool> showUnsent(QWidget *context, MailReport report);
