#include "features/tours/domain/background_tour_state.h"

#include <gtest/gtest.h>

TEST(BackgroundTourState, ShowsTheGenerationAtItsTourUntilItWasSeen) {
    const Tour tour{.id = "1", .name = "North"}, other{.id = "2", .name = "South"};
    const QList<ProcessingStep> steps{{"Finding Venues"}};
    const std::pair<BackgroundTourState, Generation> cases[] = {
        {{}, Generation::None},
        {{.isGenerating = true, .tourName = "North"}, Generation::Running}, // its id isn't known yet
        {{.generatingTourId = "1", .steps = steps, .isFinished = true}, Generation::Ready},
        {{.generatingTourId = "1", .steps = steps, .isFinished = true, .hasError = true}, Generation::Failed},
        {{.generatingTourId = "1", .steps = steps, .isFinished = true, .isCancelled = true}, Generation::None},
        {{.generatingTourId = "1", .isFinished = true}, Generation::None},
    };
    for (const auto &[state, generation] : cases) {
        EXPECT_EQ(generationOf(tour, state), generation);
        EXPECT_EQ(generationOf(other, state), Generation::None);
    }
}

TEST(BackgroundTourState, TellsHowLongAStepTook) {
    const Instant start = Instant::now();
    const auto after = [&start](int seconds) {
        ProcessingStep step{"Finding Venues"};
        step.startTime = start;
        step.endTime = start + std::chrono::seconds(seconds);
        return elapsedTime(step, start);
    };
    EXPECT_EQ(elapsedTime({"Finding Venues"}, start), "");
    EXPECT_EQ(after(5), "0:05");
    EXPECT_EQ(after(65), "1:05");
    EXPECT_EQ(after(3599), "59:59");
    EXPECT_EQ(after(3600), "1:00:00");
    EXPECT_EQ(after(3723), "1:02:03");
}
