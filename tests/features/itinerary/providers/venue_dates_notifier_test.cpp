#include "features/itinerary/providers/venue_dates_notifier.h"

#include "features/itinerary/domain/venue_availability.h"
#include "features/itinerary/sample_itinerary.h"
#include "features/research/data/web_pages.h"
#include "features/tours/domain/show_schedule.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "support/scope_fixture.h"
#include "support/scripted_pages.h"

using namespace local_service;

namespace {

class VenueDatesTest : public ScopeFixture {
protected:
    VenueDatesTest() { // it is noon on 1 March
        scope.provide(pageSourceProvider, std::shared_ptr<PageSource>(pages));
        signIn(secondOwnerEmail);
        tourId = resultOf(repository()->createTour(userId(), {{"name", "North"}}))->id;
        store([](Tour &tour) {
            tour.startDate = DateTime(QDate(2026, 2, 20));
            tour.endDate = march(4);
            tour.savedVenues = {shared(*hall)};
        });
    }
    void store(std::function<void(Tour &)> edit) {
        resultOf(repository()->change(userId(), tourId, [edit](Tour tour) {
            edit(tour);
            return tour;
        }));
    }
    QString userId() { return scope.read(signedInUserIdProvider); }
    std::shared_ptr<TourRepository> repository() { return scope.read(tourRepositoryProvider); }
    FreeDates lookUp(std::optional<QList<int>> busy, const Shared<Venue> &venue) { // days of March; none: no page
        pages->onRequest = [this, busy](const QString &address) {
            pages->answers.remove(address);
            if (!busy) return;
            QString &page = pages->answers[address];
            for (const int day : *busy)
                page +=
                    QString(R"(<li class="event-listings-element"><time datetime="2026-03-0%1"></time></li>)").arg(day);
        };
        return resultOf(scope.notifier(venueDatesProvider(tourId)).fetchAndSetAvailableDates(venue));
    }
    QString stored() { return datesOf(*resultOf(repository()->getTour(userId(), tourId)), "Hall"); }

    static inline const Shared<Venue> hall = shared(Venue{.venueName = "Hall", .venueId = "124"});
    const std::shared_ptr<ScriptedPages> pages = std::make_shared<ScriptedPages>();
    QString tourId;
};

TEST_F(VenueDatesTest, FreeDatesBeginToday) {
    const auto found = lookUp(QList{3}, hall);
    EXPECT_EQ(found.dates, QList({QDate(2026, 3, 1), QDate(2026, 3, 2), QDate(2026, 3, 4)}));
    EXPECT_EQ(stored(), "no show, free 1 2 4");
    EXPECT_TRUE(scope.read(venueDatesProvider(tourId)).isEmpty());
}

TEST_F(VenueDatesTest, ADeclinedDateStaysAwayUntilTheUserOffersItAgain) {
    const auto mark = [this](const QList<QDate> &before, const QList<QDate> &now) {
        store([=](Tour &tour) { tour = withDatesMarked(tour, hall->key(), before, now); });
    };
    const QDate second(2026, 3, 2), third(2026, 3, 3);
    lookUp(QList<int>(), hall);
    mark({second, third}, {third});
    EXPECT_EQ(stored(), "no show, free 1 3 4") << "the calendar didn't show all that had been found";
    EXPECT_EQ(lookUp(QList{3}, hall).dates, QList({QDate(2026, 3, 1), QDate(2026, 3, 4)}));
    lookUp(QList<int>(), hall);
    EXPECT_EQ(stored(), "no show, free 1 3 4");
    mark({}, {second});
    lookUp(QList<int>(), hall);
    EXPECT_EQ(stored(), "no show, free 1 2 3 4");
}

TEST_F(VenueDatesTest, WhatCouldNotBeReadChangesNothing) {
    lookUp(QList<int>(), hall);
    const auto unread = lookUp({}, hall);
    EXPECT_FALSE(unread.dates);
    EXPECT_TRUE(unread.message.contains("could not be read"));
    EXPECT_EQ(stored(), "no show, free 1 2 3 4");

    EXPECT_FALSE(lookUp(QList<int>(), shared(Venue{.venueName = "Hall", .venueId = "12a4"})).dates);
    store([](Tour &tour) { tour.endDate = DateTime(QDate(2026, 2, 28)); });
    EXPECT_EQ(lookUp(QList<int>(), hall).message, "Cannot fetch dates for a tour that has already ended.");
}

TEST_F(VenueDatesTest, AVenueThatIsRemovedMeanwhileStaysRemoved) {
    store([](Tour &tour) { tour.savedVenues.clear(); });
    EXPECT_EQ(lookUp(QList<int>(), hall).dates->size(), 4);
    EXPECT_TRUE(resultOf(repository()->getTour(userId(), tourId))->savedVenues.isEmpty());
}

TEST(VenueAvailability, AnswersAreNewOnceTheyDiffer) {
    const auto tour = [](const QString &status, const char *answer) {
        const auto show = shared(ShowSchedule{.status = status, .venueSubmission = JsonObject{{"load_in", answer}}});
        return Tour{.savedVenues = {shared(Venue{.venueName = "Hall", .confirmedSchedule = show})}};
    };
    EXPECT_FALSE(hasNewAnswers(tour("draft", "17:00"), tour("draft", "17:00")));
    EXPECT_TRUE(hasNewAnswers(tour("draft", "17:00"), tour("draft", "18:00")));
    EXPECT_TRUE(hasNewAnswers(tour("draft", "17:00"), tour("venue_submitted", "17:00")));
    EXPECT_TRUE(hasNewAnswers({}, tour("draft", "17:00")));
}

} // namespace
