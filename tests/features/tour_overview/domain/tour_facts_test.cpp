#include "features/tour_overview/domain/tour_facts.h"

#include "features/tours/domain/itinerary.h"

#include <gtest/gtest.h>

namespace {

const QDate today(2026, 3, 1);

struct Day {
    QString activity, venue, place;
};

Tour tourOf(const QString &id, const QList<Day> &days, std::optional<QDate> end = {}) {
    TourPlan plan;
    for (const auto &[activity, venue, place] : days)
        plan.itinerary << shared(ItineraryItem{.activity = activity, .venueName = venue, .locationName = place});
    Tour tour{.id = id, .name = id, .artist = "Owls", .tourPlans = {shared(TourPlan{}), shared(plan)}};
    if (end) tour.endDate = DateTime(*end, QTime(9, 0));
    return tour;
}

TEST(TourFacts, CountThePlanInUse) {
    const auto counts = [](const QList<Day> &days) { return countsIn(factsOf(tourOf("a", days))); };
    EXPECT_EQ(counts({}), QStringList());
    EXPECT_EQ(counts({{"Show Day", "Hall", "Leeds, UK"}, {"Day Off", "Hotel", "York, UK"}}),
              (QStringList{"1 show", "2 venues", "1 country"}));
    EXPECT_EQ(counts({{"Gig", "Hall", "Porto,Portugal"}, {"Gig", "Hall", "Lisbon, Portugal"}, {"Gig", "", ""}}),
              (QStringList{"2 shows", "2 venues", "2 countries"}));
    EXPECT_EQ(counts({{"Travel Day", "", "Oslo, "}}), QStringList());
}

TEST(TourFacts, TheListIsNarrowedByWhatIsStillOffered) {
    const QList<Tour> tours{tourOf("past", {{"Show Day", "Hall", "Leeds, UK"}}, today.addDays(-1)),
                            tourOf("ends today", {{"Show Day", "Hall", "Oslo, Norway"}}, today), tourOf("open", {})};
    TourRefs all;
    FactsOfTours facts;
    for (const Tour &tour : tours) {
        all << shared(tour);
        facts.insert(tour.id, factsOf(tour));
    }
    EXPECT_EQ(countriesIn(facts), (QStringList{"Norway", "UK"}));
    const auto listed = [&](const TourListChoices &choices) {
        QStringList names;
        for (const auto &tour : listedTours(all, choices, artistChoices({}, all), facts, today)) names << tour->name;
        return names.join(", ");
    };
    using enum TourStatusFilter;
    EXPECT_EQ(listed({}), "past, ends today, open");
    EXPECT_EQ(listed({.status = Upcoming}), "ends today, open");
    EXPECT_EQ(listed({.status = Completed}), "past");
    EXPECT_EQ(listed({.countries = {"UK", "Norway"}}), "past, ends today");
    EXPECT_EQ(listed({.status = Upcoming, .countries = {"UK"}}), "");
    EXPECT_EQ(listed({.artists = {"gone"}, .countries = {"Atlantis"}}), "past, ends today, open");
    EXPECT_EQ(listed({.search = "  OPEN "}), "open");
}

} // namespace
