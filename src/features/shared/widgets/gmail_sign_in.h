#pragma once
// The way of a screen into the user's Gmail mailbox, for what the user has asked for. While the browser waits for his
// consent, a dialog tells it and can end it.
//
//     const auto mailbox = co_await signInToGmail(scope, this);
//     if (!mailbox) co_return tell("Sign-in cancelled or failed.");
#include "core/services/gmail_service.h"

class QWidget;

Task<std::shared_ptr<GmailApi>> signInToGmail(Scope &scope, QWidget *context); // null: refused, cancelled or failed
