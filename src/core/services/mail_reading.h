#pragma once
// An e-mail as the mailbox describes it. Any thread may read it.
#include "core/values/json.h"

#include <QHash>

struct EarlierMessage { // of the same thread
    EarlierMessage(const QString &text, bool isSent);

    bool isSent;                // by the user
    qsizetype size = 0;         // in words
    QHash<size_t, int> phrases; // how often each occurs, to tell what a quote adds
};

// The texts "from", "recipients", "subject", "date", "message-id", "references", "timestamp" (milliseconds since the
// epoch), "id", "body", and "text", which has what is quoted, too. Under "attachments" there are maps with "filename",
// "partId" (under which the mailbox has its content) and "mimeType". What is missing is empty. "automatic" is true when no
// person has written it.
// VenueMessage::fromGmailData() makes a record of it.
// earlier: what the message may quote, the oldest first.
Json parseMessage(const Json &message, const QString &userEmail = {}, const QList<EarlierMessage> &earlier = {});
