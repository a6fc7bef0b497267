#pragma once
// Asks the user what went wrong, for the support.
#include "core/async/task.h"
#include "core/state/scope.h"

class QWidget;

Task<> reportIssue(Scope &scope, QWidget *context);
