#pragma once
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/tours/domain/tour.h"

class QWidget;

// Edits the name, people, dates and colour of a tour, or deletes it. Ready when it is closed.
struct EditTourDialog {
    static Task<> show(Scope &scope, QWidget *context, Shared<Tour> tour);
};
