#include "features/tours/providers/background_tour_provider.h"

#include "core/async/clock.h"
#include "core/log/debug_print.h"
#include "features/auth/providers/auth_state_notifier.h"

namespace {

QString inWord(bool flag) { return flag ? "true" : "false"; }

void put(ProcessingStep &step, ProcessingStatus status, const std::optional<QString> &message, Instant now) {
    step.status = status;
    if (message) step.message = *message;
    const bool hasEnded = status == ProcessingStatus::Completed || status == ProcessingStatus::Error;
    if (status == ProcessingStatus::InProgress && !step.startTime) step.startTime = now;
    if (hasEnded && !step.endTime) step.endTime = now;
}

} // namespace

BackgroundTourNotifier::BackgroundTourNotifier(Ref &ref) : Notifier(ref, {}) {
    debugPrint("[BackgroundTourNotifier] Initialized with empty state");
}

BackgroundTourNotifier::~BackgroundTourNotifier() { run.request_stop(); }

void BackgroundTourNotifier::started() {
    scope.listen(signedInUserIdProvider, this, [this](const QString &, const QString &) { clear(); });
}

void BackgroundTourNotifier::tell(BackgroundTourState state) {
    debugPrint("[BackgroundTourNotifier] State changed: isGenerating=" + inWord(state.isGenerating) +
               ", generatingTourId=" + state.generatingTourId.value_or("null") +
               ", isFinished=" + inWord(state.isFinished) + ", hasSteps=" + inWord(!state.steps.isEmpty()));
    setState(std::move(state));
}

std::stop_token BackgroundTourNotifier::startGeneration(const QString &tourName) {
    debugPrint("[BackgroundTourNotifier] startGeneration called for " + tourName);
    run.request_stop();
    run = std::stop_source();
    tell({.isGenerating = true, .generatingTourId = {}, .tourName = tourName, .steps = generationSteps()});
    return run.get_token();
}

void BackgroundTourNotifier::setGeneratingTourId(const Shared<Tour> &tour) {
    BackgroundTourState next = state();
    next.generatingTourId = tour->id;
    next.createdTour = tour;
    tell(std::move(next));
}

void BackgroundTourNotifier::updateStepStatus(int index, ProcessingStatus status,
                                              const std::optional<QString> &message) {
    if (index < 0 || index >= state().steps.size()) return;
    BackgroundTourState next = state();
    put(next.steps[index], status, message, scope.read(clockProvider)->instant());
    tell(std::move(next));
}

void BackgroundTourNotifier::failRemainingSteps(const QString &message) {
    BackgroundTourState next = state();
    const Instant now = scope.read(clockProvider)->instant();
    for (ProcessingStep &step : next.steps)
        if (step.status == ProcessingStatus::Pending || step.status == ProcessingStatus::InProgress)
            put(step, ProcessingStatus::Error, message, now);
    next.hasError = next.isFinished = true;
    next.isGenerating = false;
    tell(std::move(next));
}

void BackgroundTourNotifier::finishGeneration() {
    BackgroundTourState next = state();
    next.isGenerating = false;
    next.isFinished = true;
    tell(std::move(next));
}

void BackgroundTourNotifier::cancelGeneration() {
    run.request_stop();
    BackgroundTourState next = state();
    next.isCancelled = next.isFinished = true;
    next.isGenerating = false;
    tell(std::move(next));
}

void BackgroundTourNotifier::clear() {
    run.request_stop();
    tell({});
}
