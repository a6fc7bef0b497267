#pragma once
// Many e-mails at once, each with a recipient and files of its own: a press release for every outlet, each invoice for
// its client. Whoever has some says what they are; all else is done here, in three steps. emailAllPapers() shows them.
//
// Gmail sends them with their files. For the user's mail program he saves the files once, gets a draft for each e-mail,
// and says at the end which of them went out.
#include "features/mail/providers/mail_sending.h"

class QWidget;

// Through which provider many e-mails can go out: Gmail or "Default App". Who has none yet is asked; empty when he
// doesn't answer. Who has another one is told that "Bulk invoices are" only available for these two.
Task<QString> providerForMany(Scope &scope, QWidget *screen, QString tourId, QString what);

// Whom no e-mail goes to, though something stands in the place of an address: "Hall: hall@a.example, copy@b.example".
QString tellLeftOut(const QStringList &leftOut); // nothing when nobody is

struct ManyMailsQuestion {
    QString title;     // "Email All Invoices?"
    QString found;     // "unissued invoice"
    QString document;  // "invoice PDF"
    QString recipient; // "client"
    QStringList leftOut = {};
    QString caution = {}; // what may keep him from sending them
};
QString textOf(const ManyMailsQuestion &question, const QString &provider, qsizetype count);
QString startLabel(const ManyMailsQuestion &question);
Task<bool> confirmMany(QWidget *screen, QString provider, qsizetype count, ManyMailsQuestion question);

Task<> sendMany(Scope &scope, QWidget *screen, QString provider, ManyMails mails);
