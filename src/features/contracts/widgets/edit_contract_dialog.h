#pragma once
#include "core/async/task.h"
#include "core/state/scope.h"
#include "core/values/records.h"
#include "features/tours/domain/saved_document.h"

class QWidget;

// Lets the user write in a contract. The new text, or none when he has changed nothing.
Task<std::optional<QString>> showEditContractDialog(Scope &scope, QWidget *context, Shared<SavedDocument> contract);
