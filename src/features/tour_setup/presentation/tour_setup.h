#pragma once
// How a new tour comes to be.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/tours/domain/tour.h"

class QWidget;

// What "new tour" does wherever it stands. None when the user left, or may not create tours, or has to wait for one that
// is being generated; the last two are told.
Task<Shared<Tour>> startTour(QWidget *context, Scope &scope);

// The wizard in which a tour is described, or the generation of one as long as there is something to show of it. The
// tour that is created is opened.
Task<Shared<Tour>> setUpTour(QWidget *context, Scope &scope);
