#include "features/tour_setup/domain/wizard_tour_data.h"

#include "features/tours/domain/note_changes.h"
#include "features/venues/domain/research_choices.h"

#include <gtest/gtest.h>

namespace {

const DateTime now(QDate(2026, 3, 1));

WizardTourData answers() {
    WizardTourData data{.name = "North ", .artist = "Aurora", .artistId = "a", .bookingTemplate = "<p>Hello</p>"};
    data.dates = withDays({}, {{2026, 4, 1}, {2026, 4, 3}});
    return data;
}

QStringList titlesOf(const Tour &tour) {
    QStringList titles;
    for (const auto &note : tour.notes) titles << note->title;
    return titles;
}

TEST(WizardTourData, IsReadAsItWasWritten) {
    WizardTourData data{.name = "North ",
                        .artist = "Aurora",
                        .artistId = "a",
                        .artistGenre = "Folk",
                        .artistImageUrl = "https://pictures.example/a",
                        .tourManager = "Mara",
                        .bookingAgent = "Ida",
                        .mediaContactName = "Sam",
                        .mediaContactEmail = "sam@press.example",
                        .color = "blue",
                        .locations = {{"Norway"}, {"United States", "Texas"}},
                        .discoveryMode = VenueDiscoveryMode::City,
                        .cities = {"Oslo, Norway"},
                        .artistSlug = "1-aurora",
                        .similarArtistName = "Nova",
                        .defineStartCity = true,
                        .defineEndCity = true,
                        .startCity = "Oslo, Norway",
                        .endCity = "Austin, Texas, USA",
                        .venueSizes = {"Micro (0-100)"},
                        .includeUnknownCapacity = true,
                        .venueTypes = {"Theater"},
                        .includeUnknownVenueTypes = true,
                        .consecutiveNights = noNightLimit,
                        .restDays = 0,
                        .venueInstructions = "All ages\nA piano"};
    const auto readAgain = [](const WizardTourData &data) {
        return WizardTourData::fromMap(Json::parse(Json(data.toMap()).toUtf8())->map());
    };
    for (const auto mode : {DateSelectionMode::Range, DateSelectionMode::Specific, DateSelectionMode::Rule}) {
        data.dates = withDays(inMode({}, mode), {{2026, 4, 1}, {2026, 4, 3}, {2026, 4, 30}});
        if (mode == DateSelectionMode::Rule) data.dates = withRuleFrequency(withRuleDay(data.dates, 5), 2);
        EXPECT_EQ(readAgain(data), data);
    }
    EXPECT_EQ(readAgain({}), WizardTourData());
}

TEST(WizardTourData, BecomesATour) {
    WizardTourData data = answers();
    data.tourManager = "Mara";
    data.startCity = "Oslo, Norway";
    const JsonObject map = tourMap(data, now);
    EXPECT_EQ(map.size(), 20);
    const Tour tour = Tour::fromMap(Json(map));
    EXPECT_EQ(tour.name, "North");
    EXPECT_EQ(tour.artistId, "a");
    EXPECT_EQ(tour.tourManager, "Mara");
    EXPECT_FALSE(tour.bookingAgent || tour.endCity);
    EXPECT_EQ(tour.startCity, "Oslo, Norway");
    EXPECT_EQ(tourDates(tour), QList<QDate>({{2026, 4, 1}, {2026, 4, 2}, {2026, 4, 3}}));
    EXPECT_EQ(titlesOf(tour), QStringList({"Booking Email Template", "Wizard Preference Consecutive Nights",
                                           "Wizard Preference Rest Days"}));
}

TEST(WizardTourData, TheTourKeepsWhatVenuesAreSearchedBy) {
    WizardTourData data = answers();
    data.locations = {{"United States", "Texas"}, {"Germany"}};
    data.cities = {"Portland, Maine, USA"};
    data.venueSizes = {"Arena (5,001-15,000)", "Not Found"};
    data.venueTypes = {"Bar / Pub", "Theater"};
    data.venueInstructions = "All-ages venues only";
    const Tour tour = Tour::fromMap(Json(tourMap(data, now)));
    const auto content = [&tour](const char *title) {
        const auto note = noteTitled(tour.notes, title);
        return note ? note->content : "none";
    };
    EXPECT_EQ(content("Wizard Filter Capacity"), "Arena (5,001-15,000), Not Found");
    EXPECT_EQ(content("Wizard Filter Country"), "USA - Texas, Germany");
    EXPECT_EQ(content("Wizard Filter Unknown Venue Types"), "false");
    EXPECT_EQ(content("Wizard Venue Instructions"), "All-ages venues only");
    const ResearchChoices choices = ResearchChoices::of(tour.notes);
    EXPECT_EQ(choices.cities, data.cities);
    EXPECT_EQ(choices.venueTypes, data.venueTypes);
}

} // namespace
