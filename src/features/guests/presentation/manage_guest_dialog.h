#pragma once
// What one guest may do: everywhere, and on each tour to which he is assigned.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/guests/domain/guest.h"

class QWidget;

Task<> manageGuest(Scope &scope, QWidget *context, Guest guest); // ready when the dialog has been closed
