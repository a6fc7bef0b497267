#pragma once
// Keeps the desktop's notices of coming days and reminders in step with the tours, as long as `context` lives: a show that
// moves is announced on its new day, and a reminder that was made on another computer rings here, too. They are of all
// tours that the user sees, in whatever account he works, and come when he himself wants them.
#include "core/state/scope.h"

class QObject;

void followNotices(Scope &scope, QObject *context);
