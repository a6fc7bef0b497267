#pragma once
// The generation of a tour, which goes on while the user works elsewhere. There is one at a time; when it has ended it
// is kept until the user has seen what became of it.
#include "features/tours/domain/tour.h"

enum class ProcessingStatus { Pending, InProgress, Completed, Error, Skipped };

struct ProcessingStep {
    QString title;
    ProcessingStatus status = ProcessingStatus::Pending;
    QString message = {};                                // the latest
    std::optional<Instant> startTime = {}, endTime = {}; // none when it was not begun, or was left out

    bool operator==(const ProcessingStep &) const = default;
};

struct GenerationStep { // where each stands among the steps
    enum Index { Venues, Capacities, Status, Places, Availability, Itinerary, Contacts };
};
QList<ProcessingStep> generationSteps(); // before any is begun

struct BackgroundTourState {
    bool isGenerating = false;
    std::optional<QString> generatingTourId; // known once the tour is there
    std::optional<QString> tourName;         // known from the start
    QList<ProcessingStep> steps;
    Shared<Tour> createdTour = {}; // as it was then
    bool isFinished = false;
    bool hasError = false;
    bool isCancelled = false;

    bool operator==(const BackgroundTourState &) const = default;
};

bool isToBeShown(const BackgroundTourState &state); // it goes on, or the user has not seen how it ended

enum class Generation { None, Running, Ready, Failed };
QString wordOf(Generation generation); // on a badge; empty without one

bool isGenerated(const Tour &tour, const BackgroundTourState &state);
Generation generationOf(const Tour &tour, const BackgroundTourState &state); // as far as there is something to show

// For how long a step has been going on, or took: "1:05", "1:02:03". Empty when it was never begun.
QString elapsedTime(const ProcessingStep &step, Instant now);
