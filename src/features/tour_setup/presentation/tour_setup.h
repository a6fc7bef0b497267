#pragma once
// How a new tour comes to be.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/tours/domain/tour.h"

class QWidget;

// What "new tour" does wherever it stands: the tour is created and opened. None when the user left, or may not create
// tours, or has to wait for one that is being generated; the last two are told.
Task<Shared<Tour>> startTour(QWidget *context, Scope &scope);

// The page on which a tour is created.
Task<Shared<Tour>> setUpTour(QWidget *context, Scope &scope);
