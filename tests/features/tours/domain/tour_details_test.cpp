#include "features/artists/domain/artist.h"
#include "features/tours/domain/tour_details.h"
#include "features/tours/domain/tour_edit.h"

#include <gtest/gtest.h>

namespace {

using enum DateSelectionMode;

DateTime day(int month, int day) { return DateTime(QDate(2026, month, day)); }

TourDates rule(DateTime start, DateTime end, QList<qint64> weekdays, qint64 weeks = 1) {
    return withRuleFrequency({.mode = Rule, .start = start, .end = end, .ruleDays = std::move(weekdays)}, weeks);
}

TEST(TourDetails, ARuleCountsWeeksFromTheStart) {
    const DateTime monday = day(6, 1);
    EXPECT_EQ(rule(monday, monday.addDays(20), {1, 5}, 2).selected,
              (QList{day(6, 1), day(6, 5), day(6, 15), day(6, 19)}));
    EXPECT_TRUE(rule(monday, monday.addDays(20), {}).selected.isEmpty());
    EXPECT_TRUE(withRuleDay({.mode = Rule, .start = monday}, 1).selected.isEmpty());
}

TEST(TourDetails, ARuleGivesTheSameDaysWhateverTheClocksDo) { // this test runs in several time zones
    for (const auto &[from, to] : {std::pair(day(3, 2), day(4, 12)), std::pair(day(10, 5), day(11, 15))}) {
        const QList<DateTime> sundays = rule(from, to, {7}).selected;
        ASSERT_EQ(sundays.size(), 6);
        EXPECT_EQ(sundays.last(), to);
        for (const DateTime &sunday : sundays) {
            EXPECT_EQ(sunday.date().dayOfWeek(), 7);
            EXPECT_EQ(sunday.time(), QTime(0, 0));
        }
    }
}

TEST(TourDetails, AnotherModeKeepsWhatMeansTheSame) {
    const TourDates range{.start = day(6, 1), .end = day(6, 14), .ruleDays = {5}};
    const TourDates fridays = inMode(range, Rule);
    EXPECT_EQ(fridays.selected, (QList{day(6, 5), day(6, 12)}));
    EXPECT_EQ(inMode(fridays, Range), range);
    const TourDates nothing{.mode = Specific, .ruleDays = {5}};
    EXPECT_EQ(inMode(range, Specific), nothing);
    EXPECT_EQ(inMode(withDays(nothing, {QDate(2026, 6, 3)}), Range), (TourDates{.ruleDays = {5}}));
    EXPECT_EQ(inMode(fridays, Rule), fridays);
}

TEST(TourDetails, TellsTheDatesInWords) {
    const QDate june3(2026, 6, 3), june9(2026, 6, 9);
    const struct {
        TourDates dates;
        QString text;
    } cases[] = {
        {{}, "Select Dates"},
        {{.start = day(6, 3)}, "Jun 3, 2026 - ..."},
        {withDays({}, {june3}), "Jun 3, 2026 - Jun 3, 2026"},
        {withDays({.mode = Specific}, {june9}), "1 date selected (Jun 9, 2026)"},
        {withDays({.mode = Specific}, {june9, june3}), "2 dates selected (Jun 3, 2026 - Jun 9, 2026)"},
        {withDays(withDays({.mode = Specific}, {june9}), {}), "Select Dates"},
        {withDays(withDays({}, {june3, june9}), {}), "Jun 3, 2026 - Jun 9, 2026"},
    };
    for (const auto &[dates, text] : cases) EXPECT_EQ(textOf(dates, DateFormat()), text);
}

TEST(TourDetails, WarnsOfDatesBeforeToday) {
    const TourDates dates = withDays({}, {QDate(2026, 6, 3), QDate(2026, 6, 9)});
    EXPECT_FALSE(isPast(dates, QDate(2026, 6, 3)));
    EXPECT_TRUE(isPast(dates, QDate(2026, 6, 4)));
    EXPECT_FALSE(isPast({}, QDate(2026, 6, 4)));
}

TEST(TourDetails, ANameIsNeededAndTakenOnce) {
    const TourRefs tours{shared(Tour{.id = "1", .name = "Spring"}), shared(Tour{.id = "2", .name = "Autumn"})};
    const QString taken = "A tour with this name already exists";
    const struct {
        QString name, artist;
        TourDetailsProblems problems;
    } cases[] = {
        {"SPRING", "Aurora", {}},
        {" autumn ", "Aurora", {taken, {}}},
        {"Summer", " ", {}},
        {"  ", "", {"Please enter a name", "Please enter an artist"}},
    };
    for (const auto &[name, artist, problems] : cases)
        EXPECT_EQ(problemsOf({.name = name, .artist = artist}, "1", tours), problems) << name.toStdString();
}

TEST(TourDetails, TheArtistIsFoundByName) {
    const Tour tour{.artist = "Aurora", .artistId = "gone"};
    const QList artists{shared(Artist{.id = "b", .name = "Brass Hour"})};
    const auto idFor = [&](const QString &artist) {
        TourDetails details = TourDetails::of(tour);
        details.artist = artist;
        return details.changes(tour, artists)[u"artistId"];
    };
    EXPECT_EQ(idFor(" BRASS hour"), "b");
    EXPECT_EQ(idFor("Nova"), "");
    EXPECT_TRUE(idFor("Aurora").isNull()) << "an artist who isn't edited keeps the id";
}

TEST(TourDetails, TheStoryOfAnArtistFollowsHim) {
    const Tour tour{.artist = "Juno Vale", .artistImageUrl = "juno.png", .artistBio = "Juno Vale builds …"};
    const QList artists{shared(Artist{.id = "b", .name = "Brass Hour", .genre = "Jazz", .bio = "Ten horns."})};
    const auto changed = [&](const QString &artist) {
        TourDetails details = TourDetails::of(tour);
        details.artist = artist;
        return withEdit(tour, details.changes(tour, artists));
    };
    EXPECT_EQ(changed("Brass Hour").artistBio, "Ten horns.");
    EXPECT_EQ(changed("Brass Hour").artistGenre, "Jazz");
    EXPECT_FALSE(changed("Brass Hour").artistImageUrl);
    EXPECT_FALSE(changed("Neue Band").artistBio);
    EXPECT_EQ(changed("juno vale").artistBio, tour.artistBio);

    const Tour older{.artist = "Brass Hour", .artistBio = tour.artistBio}; // it was Juno's, and kept her story
    const QList both{shared(Artist{.id = "j", .name = "Juno Vale", .bio = tour.artistBio}), artists[0]};
    EXPECT_EQ(withEdit(older, TourDetails::of(older).changes(older, both)).artistBio, "Ten horns.");
}

// While somebody edits the tour, a colleague's changes may arrive.
TEST(TourDetails, OnlyWhatWasEditedIsSaved) {
    const Tour tour{.name = "Spring",
                    .artist = "Aurora",
                    .artistId = "a",
                    .tourManager = "Ida",
                    .bookingAgent = "",
                    .startDate = DateTime::utc(QDate(2026, 6, 1)),
                    .selectedDates = {day(6, 1), day(6, 5)},
                    .selectionMode = Specific,
                    .ruleDays = {5},
                    .color = "red"};
    const auto edited = [&tour](auto edit) {
        TourDetails details = TourDetails::of(tour);
        edit(details);
        const JsonObject changes = details.changes(tour, {});
        QStringList keys;
        for (const auto &change : changes) keys << change.key;
        keys.sort();
        return keys.join(' ');
    };
    EXPECT_EQ(edited([](TourDetails &) {}), "");
    EXPECT_EQ(edited([](TourDetails &details) { details.tourManager = "Ann"; }), "tourManager");
    EXPECT_EQ(edited([](TourDetails &details) { details.dates = withDays(details.dates, {QDate(2026, 6, 2)}); }),
              "endDate ruleDays ruleFrequency selectedDates selectionMode startDate");
}

TEST(TourDetails, ATourHasANameOfItsOwn) {
    const TourRefs tours{shared(Tour{.id = "1", .name = "North "})};
    EXPECT_EQ(tourNameProblem("  ", tours), "Please enter a tour name");
    EXPECT_EQ(tourNameProblem("NORTH", tours), "A tour with this name already exists");
    EXPECT_EQ(tourNameProblem("South", tours), "");
}

} // namespace
