#pragma once
// Addresses that open a new message, filled in, in the user's mail program or web mail.
#include "core/platform/installation.h"
#include "features/settings/domain/email_providers.h"

struct EmailDraft {
    QString recipient, subject;
    QString body;        // HTML or plain text; it arrives there as plain text
    QString tourId = {}; // these two aren't sent: they tell it from others that look the same
    QString key = {};    // as MailItem has it
};

QString problemWithRecipient(const EmailDraft &draft); // nothing when an e-mail can go there, and only there

// Empty for a provider that nobody knows.
QUrl composeAddress(const QString &provider, const EmailDraft &draft, const Installation &installation);
