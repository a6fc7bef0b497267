#pragma once
#include "core/async/task.h"
#include "core/state/scope.h"

class QWidget;

// The user types a venue that no research has found. It closes when the venue is saved with the tour. True: he would
// rather choose one that was found.
Task<bool> addVenue(Scope &scope, QWidget *context, QString tourId);
