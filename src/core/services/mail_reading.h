#pragma once
// An e-mail as the mailbox describes it. Any thread may read it.
#include "core/values/json.h"

// The texts "from", "recipients", "subject", "date", "message-id", "references", "timestamp" (milliseconds since the
// epoch), "id" and "body", and under "attachments" maps with "filename", "partId" (under which the mailbox has its content)
// and "mimeType". What is missing is empty. "automatic" is true when no person has written it.
// VenueMessage::fromGmailData() makes a record of it.
// sent: what the user has written in that thread before, which the message may quote.
Json parseMessage(const Json &message, const QString &userEmail = {}, const QStringList &sent = {});

// What its writer says, without the messages that are quoted below or above.
QString withoutHistory(const QString &text);
