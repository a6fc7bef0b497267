#pragma once
#include "core/async/task.h"
#include "core/state/scope.h"

#include <functional>

class QWidget;

// Where the user keeps the artists of the account that is shown. Ready when the dialog is closed.
Task<> showArtistManagementDialog(Scope &scope, QWidget *context);

// The last row of a list of artists, which closes the list and opens that dialog.
QWidget *makeManageArtistsRow(Scope &scope, const QString &text, std::function<void()> closeList);
