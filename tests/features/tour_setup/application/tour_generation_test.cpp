#include "features/tour_setup/application/generation_fixture.h"

namespace {

class TourGenerationTest : public GenerationFixture {};

TEST_F(TourGenerationTest, MakesATourOfTheAnswers) {
    ASSERT_TRUE(startTourGeneration(scope, answers));
    EXPECT_FALSE(startTourGeneration(scope, answers)) << "one at a time";
    ASSERT_TRUE(untilEnd());
    EXPECT_EQ(problems(), "");
    EXPECT_TRUE(state().isFinished);
    EXPECT_FALSE(state().hasError);
    const auto tour = generated();
    ASSERT_TRUE(tour);
    EXPECT_EQ(tour->name, "Northern Lights");
    EXPECT_FALSE(tour->savedVenues.isEmpty());
    ASSERT_EQ(tour->tourPlans.size(), 1);
    EXPECT_EQ(tour->tourPlans.last()->itinerary.size(), 10);
    EXPECT_FALSE(machine.wakeLock->on);
    EXPECT_EQ(machine.wakeLock->timesOn, 1);
    for (const auto &step : state().steps) qDebug() << step.title << step.message;
    for (const auto &v : tour->savedVenues) qDebug() << v->venueName << v->location << v->capacity.value_or("-") << v->contactEmail.value_or("-") << v->contactStatus.value_or("-") << v->availableDates.size() << v->relativeScore.value_or(-1) << v->venueTier.value_or("-");
    for (const auto &d : tour->tourPlans.last()->itinerary) qDebug() << d->day << d->activity << d->venueName << d->locationName;
}

} // namespace
