#pragma once
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/tours/domain/tour.h"

// What became of a change of a tour that a user asked for.
struct TourOutcome {
    Shared<Tour> tour;
    QString problem; // to be shown when there is no tour
    explicit operator bool() const { return tour != nullptr; }
};
Task<TourOutcome> outcomeOf(Task<Shared<Tour>> change); // in the repository

// On the user's desktop, unless the settings say otherwise.
void notifyOfTour(Scope &scope, const QString &tourId, const QString &title);
