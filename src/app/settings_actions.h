#pragma once
// What the settings page does beside changing settings. Each tells its outcome, also when the page has been left.
#include "core/async/task.h"
#include "core/state/scope.h"

class QWidget;

Task<> syncCloud(Scope &scope, QWidget *context); // everything; the user may give up waiting
Task<> deleteAccount(Scope &scope, QWidget *context);
