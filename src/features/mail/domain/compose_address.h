#pragma once
// Addresses that open a new message, filled in, in the user's mail program or web mail.
#include "core/platform/installation.h"
#include "features/settings/domain/email_providers.h"

struct EmailDraft {
    QString recipient, subject;
    QString body;       // HTML or plain text; it arrives there as plain text
    QString about = {}; // the tour, and what else tells it from one that looks the same; isn't sent
};

// Empty for a provider that nobody knows.
QUrl composeAddress(const QString &provider, const EmailDraft &draft, const Installation &installation);
