#pragma once
// An e-mail as the mailbox describes it. Any thread may read it.
#include "core/values/json.h"

struct EarlierText { // of a message in the same thread
    QString text;
    bool isSent = false; // by the user
};

// The texts "from", "recipients", "subject", "date", "message-id", "references", "timestamp" (milliseconds since the
// epoch), "id", "body", and "text", which has what is quoted, too. Under "attachments" there are maps with "filename",
// "partId" (under which the mailbox has its content) and "mimeType". What is missing is empty. "automatic" is true when no
// person has written it.
// VenueMessage::fromGmailData() makes a record of it.
// earlier: what the message may quote, the oldest first.
Json parseMessage(const Json &message, const QString &userEmail = {}, const QList<EarlierText> &earlier = {});

// What its writer says, without the messages that are quoted below or above.
QString withoutHistory(const QString &text);
