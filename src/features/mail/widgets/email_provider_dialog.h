#pragma once
// Through which mailbox or program the user wants to send e-mails.
#include "core/async/task.h"
#include "core/state/scope.h"

class QWidget;

// As the settings have it: "Gmail", "Outlook", "Yahoo" or "Default App". Who has not chosen yet is asked, once; empty
// when he doesn't answer.
Task<QString> chosenEmailProvider(Scope &scope, QWidget *context);
