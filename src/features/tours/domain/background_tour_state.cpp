#include "features/tours/domain/background_tour_state.h"

QList<ProcessingStep> generationSteps() {
    return {{"Finding Venues"},         {"Fetching Capacities"},         {"Verifying Business Status"},
            {"Locating Venues on Map"}, {"Checking Venue Availability"}, {"Scoring & Generating Itinerary"},
            {"Fetching Contact Info"}};
}

bool isToBeShown(const BackgroundTourState &state) {
    return state.isGenerating || (state.isFinished && !state.isCancelled && !state.steps.isEmpty());
}

bool isGenerated(const Tour &tour, const BackgroundTourState &state) {
    return state.generatingTourId == tour.id || state.tourName == tour.name;
}

QString wordOf(Generation generation) {
    switch (generation) {
    case Generation::None:
        return {};
    case Generation::Running:
        return "Generating";
    case Generation::Ready:
        return "Ready";
    case Generation::Failed:
        return "Failed";
    }
    Q_UNREACHABLE();
}

Generation generationOf(const Tour &tour, const BackgroundTourState &state) {
    if (!isGenerated(tour, state) || !isToBeShown(state)) return Generation::None;
    if (state.isGenerating) return Generation::Running;
    return state.hasError ? Generation::Failed : Generation::Ready;
}

QString elapsedTime(const ProcessingStep &step, Instant now) {
    if (!step.startTime) return {};
    const qint64 seconds = (step.endTime.value_or(now) - *step.startTime) / std::chrono::seconds(1);
    const auto twoDigits = [](qint64 number) { return QString::number(number).rightJustified(2, '0'); };
    const qint64 minutes = seconds / 60;
    const QString rest = ":" + twoDigits(seconds % 60);
    if (minutes < 60) return QString::number(minutes) + rest;
    return QString::number(minutes / 60) + ":" + twoDigits(minutes % 60) + rest;
}
