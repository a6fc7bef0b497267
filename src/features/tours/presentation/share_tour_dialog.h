#pragma once
#include "core/async/task.h"
#include "core/state/scope.h"

class Button;

// Shows the public page of a tour: what it says, where it is, and how to embed it or tell others of it. The button that
// asks for it is busy while the tour is loaded.
Task<> showShareTourDialog(Button *button, Scope &scope, QString tourId);
