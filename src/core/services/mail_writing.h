#pragma once
// An e-mail as it travels to those who get it.
#include <QByteArray>
#include <QList>
#include <QString>
#include <QStringList>

struct OutgoingMail {
    QString recipient, subject;
    QString body;           // HTML or plain text
    QStringList files = {}; // paths
    QString inReplyTo = {}; // the Message-ID of what it answers
    QString threadId = {};  // of the mailbox, likewise
};

struct MailFile {
    QString name;
    QByteArray content;
};

// The boundary stands between the parts of a message with files or pictures and must not occur in them.
QByteArray mimeMessage(const OutgoingMail &mail, const QList<MailFile> &files, const QByteArray &boundary);
