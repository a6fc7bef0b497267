#pragma once
// Where the user writes a contract template of his own, or brings one in from a file.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/contracts/domain/custom_templates.h"

class QWidget;

// A new one has no id yet, but a category. It is stored when it is saved; true when it was.
Task<bool> showContractEditor(Scope &scope, QWidget *context, CustomContract contract, bool leadsBack = false);
