#pragma once
#include "core/async/task.h"
#include "core/state/scope.h"

class QWidget;

// Before a signed document is saved or mailed: tells the user when his signature can't be drawn. False when he then
// leaves it.
//     if (document->isSigned && !co_await askAboutSignature(scope, this)) co_return;
Task<bool> askAboutSignature(Scope &scope, QWidget *context);
