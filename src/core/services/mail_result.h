#pragma once
// What has become of an e-mail.
#include <QString>

// Maybe: the answer was lost, or a mail program has it and nobody knows whether the user sends it.
enum class Sent { No, Maybe, Yes };

struct MailResult {
    Sent sent = Sent::No;
    QString problem = {};   // why it was not, or may not have been, sent; for people
    QString threadId = {};  // where the mailbox has it, when it says so
    bool isRefused = false; // by the service, which was asked
};
