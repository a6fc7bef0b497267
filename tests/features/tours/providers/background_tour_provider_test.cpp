#include "features/tours/providers/background_tour_provider.h"

#include "support/scope_fixture.h"

namespace {

class BackgroundTourTest : public ScopeFixture {
protected:
    BackgroundTourNotifier &notifier() { return scope.notifier(backgroundTourProvider); }
    BackgroundTourState state() { return scope.read(backgroundTourProvider); }
    ProcessingStep step(int index) { return state().steps[index]; }
};

TEST_F(BackgroundTourTest, StepsKeepWhenTheyFirstBeganAndEnded) {
    const auto run = notifier().startGeneration("North");
    const Instant start = clock->instant();
    using enum ProcessingStatus;
    notifier().updateStepStatus(0, InProgress, "Leeds");
    clock->advance(std::chrono::minutes(1));
    notifier().updateStepStatus(0, InProgress);
    EXPECT_EQ(step(0), (ProcessingStep{"Finding Venues", InProgress, "Leeds", start}));
    notifier().updateStepStatus(0, Error, "Nothing");
    const Instant end = clock->instant();
    clock->advance(std::chrono::minutes(1));
    notifier().updateStepStatus(0, Completed);
    EXPECT_EQ(step(0), (ProcessingStep{"Finding Venues", Completed, "Nothing", start, end}));
    notifier().updateStepStatus(6, Skipped);
    EXPECT_EQ(step(6).endTime, std::nullopt);

    const auto before = state();
    notifier().updateStepStatus(7, Completed);
    notifier().updateStepStatus(-1, Completed);
    EXPECT_EQ(state(), before);

    notifier().failRemainingSteps();
    EXPECT_EQ(step(1), (ProcessingStep{"Fetching Capacities", Error, "Process failed", {}, clock->instant()}));
    EXPECT_EQ(step(0).status, Completed);
    EXPECT_EQ(step(6).status, Skipped);
    EXPECT_TRUE(state().hasError && state().isFinished && !state().isGenerating);
}

TEST_F(BackgroundTourTest, ARunIsStoppedByWhateverTakesItsPlace) {
    const std::function<void()> ends[]{
        [this] { notifier().cancelGeneration(); },
        [this] { notifier().clear(); },
        [this] { (void)notifier().startGeneration("South"); },
    };
    for (const auto &end : ends) {
        const auto run = notifier().startGeneration("North");
        notifier().setGeneratingTourId(shared(Tour{.id = "1"}));
        EXPECT_FALSE(run.stop_requested());
        end();
        EXPECT_TRUE(run.stop_requested());
    }
    EXPECT_EQ(state().generatingTourId, std::nullopt) << "a new run begins with nothing of the last one";
    EXPECT_EQ(state().createdTour, nullptr);
}

} // namespace
