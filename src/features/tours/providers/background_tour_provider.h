#pragma once
#include "core/state/scope.h"
#include "features/tours/domain/background_tour_state.h"

#include <stop_token>

// How far the generation of a tour is. Who generates tells it here, as long as his run isn't stopped: then another one
// may have begun.
class BackgroundTourNotifier : public Notifier<BackgroundTourState> {
public:
    explicit BackgroundTourNotifier(Ref &ref);
    ~BackgroundTourNotifier() override;
    void started() override;

    // A new run. It is stopped by cancelGeneration() and clear(), by the next one, and when its user signs out.
    [[nodiscard]] std::stop_token startGeneration(const QString &tourName);
    void setGeneratingTourId(const Shared<Tour> &tour);
    void updateStepStatus(int index, ProcessingStatus status, const std::optional<QString> &message = {});
    void failRemainingSteps(const QString &message = "Process failed");
    void finishGeneration();

    void cancelGeneration();
    void clear();

private:
    void tell(BackgroundTourState state);
    std::stop_source run{std::nostopstate};
};

inline constexpr NotifierProvider<BackgroundTourNotifier> backgroundTourProvider;
