#pragma once
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/tours/domain/tour.h"

class QWidget;

// Deletes a tour when the user is sure, and tells when that didn't work.
Task<> deleteTour(QWidget *context, Scope &scope, Shared<Tour> tour);
