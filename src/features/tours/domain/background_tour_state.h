#pragma once
// The generation of a tour, which goes on while the user works elsewhere. There is one at a time; when it has ended it
// is kept until the user has seen what became of it.
#include "features/tours/domain/tour.h"

struct ProcessingStep {
    QString title;
    bool operator==(const ProcessingStep &) const = default;
};

struct BackgroundTourState {
    bool isGenerating = false;
    std::optional<QString> generatingTourId; // known once the tour is there
    std::optional<QString> tourName;         // known from the start
    QList<ProcessingStep> steps;
    bool isFinished = false;
    bool hasError = false;
    bool isCancelled = false;

    bool operator==(const BackgroundTourState &) const = default;
};

enum class Generation { None, Running, Ready, Failed };

bool isGenerated(const Tour &tour, const BackgroundTourState &state);
Generation generationOf(const Tour &tour, const BackgroundTourState &state); // as far as there is something to show
