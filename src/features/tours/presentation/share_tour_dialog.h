#pragma once
#include "core/async/task.h"
#include "core/state/scope.h"

class QWidget;

// Shows the public page of a tour: what it says, where it is, and how to embed it or tell others of it.
Task<> showShareTourDialog(QWidget *context, Scope &scope, QString tourId);
