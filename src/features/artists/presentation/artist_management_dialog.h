#pragma once
#include "core/async/task.h"
#include "core/state/scope.h"

class QWidget;

// Where the user keeps the artists of the account that is shown. Ready when the dialog is closed.
Task<> showArtistManagementDialog(Scope &scope, QWidget *context);
