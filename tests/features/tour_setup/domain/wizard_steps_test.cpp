#include "features/tour_setup/domain/wizard_steps.h"

#include <gtest/gtest.h>

namespace {

TEST(WizardSteps, AreThoseThatHaveSomethingToAsk) {
    WizardTourData data;
    EXPECT_EQ(wizardSteps(data).size(), 9);
    data.discoveryMode = VenueDiscoveryMode::City;
    data.cities = {"Oslo, Norway"};
    EXPECT_EQ(wizardSteps(data).size(), 8);
    EXPECT_FALSE(wizardSteps(data).contains(WizardStep::Logistics));
    data.dates = inMode(data.dates, DateSelectionMode::Specific);
    EXPECT_EQ(wizardSteps(data).size(), 7);
    EXPECT_EQ(wizardSteps(data).last(), WizardStep::VenueInstructions);
}

TEST(WizardSteps, SayWhatIsMissing) {
    using enum WizardStep;
    WizardTourData data;
    const auto isMissing = [&data](WizardStep step) { return !missingOn(step, data).isEmpty(); };
    for (const WizardStep step : {NameAndArtist, Dates, Country, VenueSize}) EXPECT_TRUE(isMissing(step)) << int(step);
    for (const WizardStep step : {VenueDiscovery, Logistics, VenueType, Pacing, VenueInstructions})
        EXPECT_FALSE(isMissing(step)) << int(step);
    data.discoveryMode = VenueDiscoveryMode::City;
    EXPECT_TRUE(isMissing(VenueDiscovery));
    data = {.name = "North", .artist = "Aurora", .locations = {{"Norway"}}, .venueSizes = {"Micro (0-100)"}};
    data.dates = withDays({}, {{2026, 4, 1}});
    for (const WizardStep step : wizardSteps(data)) EXPECT_FALSE(isMissing(step)) << int(step);
    data.dates = inMode(data.dates, DateSelectionMode::Rule);
    EXPECT_TRUE(isMissing(Dates)) << "no weekday yet";
}

TEST(WizardSteps, ThePaceFitsTheTour) {
    const TourPace usual{5, 2};
    EXPECT_EQ(totalTourDays({}), 15);
    EXPECT_EQ(totalTourDays(withDays({}, {{2026, 3, 28}, {2026, 3, 30}})), 3) << "whatever the clocks do";
    EXPECT_EQ(fitted(usual, 3), (TourPace{3, 2}));
    EXPECT_EQ(withNights(usual, 15, 2, 10), (TourPace{10, 2}));
    const TourPace unlimited = withNights(usual, 15, 2, 40);
    EXPECT_EQ(unlimited, (TourPace{15, 0}));
    EXPECT_EQ(withNights(unlimited, 7, 4, 40), (TourPace{7, 4}));
}

TEST(WizardSteps, SuggestionsFollowWhatWasWritten) {
    EXPECT_EQ(withSuggestion(" \n", "All-ages venues only"), "All-ages venues only");
    EXPECT_EQ(withSuggestion("Seated\n", "All-ages venues only"), "Seated\nAll-ages venues only");
}

} // namespace
