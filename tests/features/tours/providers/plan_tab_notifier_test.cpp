#include "features/tours/providers/plan_tab_notifier.h"

#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "features/tours/providers/workspace_providers.h"
#include "support/scope_fixture.h"

using namespace local_service;

namespace {

class PlanTabTest : public ScopeFixture {
protected:
    PlanTabTest() {
        signIn(secondOwnerEmail);
        const auto tour = resultOf(repository()->createTour(scope.read(signedInUserIdProvider), {{"name", "North"}}));
        tourId = tour->id;
        store(tourId, {plan("A"), plan("B"), plan("C")});
        scope.read(planTabProvider(tourId));
        EXPECT_TRUE(runUntil([this] { return !state().isLoading; }));
    }
    Shared<TourPlan> plan(const QString &name) {
        ++plans;
        return shared(TourPlan{.rationale = name, .createdAt = DateTime(QDate(2026, 1, plans))});
    }
    void store(const QString &id, const Records<TourPlan> &plans) {
        resultOf(repository()->change(scope.read(signedInUserIdProvider), id,
                                      [plans](Tour tour) { return tour.tourPlans = plans, tour; }));
    }
    std::shared_ptr<TourRepository> repository() { return scope.read(tourRepositoryProvider); }
    PlanTabState state() { return scope.read(planTabProvider(tourId)); }
    PlanTabNotifier &notifier() { return scope.notifier(planTabProvider(tourId)); }
    QString shown() {
        QString text;
        for (const auto &each : state().savedTourPlans) text += each->rationale;
        return text + "/" + (state().currentTourPlan ? state().currentTourPlan->rationale : "-");
    }
    QString stored() {
        QString text;
        for (const auto &each : resultOf(repository()->getTour(scope.read(signedInUserIdProvider), tourId))->tourPlans)
            text += each->rationale;
        return text;
    }
    int plans = 0;
    QString tourId;
};

} // namespace

TEST_F(PlanTabTest, TheLastPlanIsInUseAndAnEarlierOneCanTakeItsPlace) {
    EXPECT_EQ(shown(), "AB/C");
    resultOf(notifier().setActiveTourPlan(0));
    EXPECT_EQ(shown(), "BC/A");
    EXPECT_EQ(stored(), "BCA");
}

TEST_F(PlanTabTest, ANewItineraryLeavesTheOldOneInTheArchive) {
    resultOf(notifier().prepareForNewItinerary());
    EXPECT_EQ(shown(), "ABC/-");
    resultOf(notifier().updateTourNote(scope.read(signedInUserIdProvider), "Tour Public Description", "Soon"));
    EXPECT_EQ(shown(), "ABC/-") << "another change of the tour takes no plan up again";
    EXPECT_EQ(stored(), "ABC");
}

TEST_F(PlanTabTest, ANewItineraryUndoesNoEditThatIsJustBeingStored) {
    const auto editing = repository()->change(scope.read(signedInUserIdProvider), tourId, [](Tour tour) {
        TourPlan edited = *tour.tourPlans[2];
        edited.rationale = "D";
        return tour.tourPlans[2] = shared(edited), tour;
    });
    resultOf(notifier().prepareForNewItinerary());
    resultOf(editing);
    EXPECT_EQ(stored(), "ABD");
    EXPECT_EQ(shown(), "ABD/-");
}

TEST_F(PlanTabTest, ASynchronisationBringsPlansAndKeepsTheNotifier) {
    auto *before = &notifier();
    scope.write(lastSyncTimestampProvider, clock->now());
    ASSERT_TRUE(runUntil([this] { return !state().isLoading; }));
    EXPECT_EQ(&notifier(), before);
    EXPECT_EQ(shown(), "AB/C");
}

TEST_F(PlanTabTest, WhatAnotherMachineStoredArrivesWhenTheTourIsOpened) {
    resultOf(repository()->syncToCloud(scope.read(signedInUserIdProvider), tourId));
    JsonObject theirs = service.state.tour(tourId)->document;
    Json::List changed = theirs[u"tourPlan"].list();
    changed << plan("D")->toMap();
    theirs.set("tourPlan", changed);
    service.state.tour(tourId)->document = theirs;
    resultOf(notifier().syncTourDataInBackground());
    EXPECT_EQ(shown(), "ABC/D");
}

TEST_F(PlanTabTest, AStopWhileItLoadsLeavesItAsAtFirstUntilTheNextLoading) {
    const auto another = resultOf(repository()->createTour(scope.read(signedInUserIdProvider), {{"name", "South"}}));
    store(another->id, {plan("D")});
    resultOf(repository()->syncToCloud(scope.read(signedInUserIdProvider), another->id));
    const auto south = planTabProvider(another->id);
    const auto loading = scope.notifier(south).loadInitialData();
    scope.notifier(south).stopAllActions();
    resultOf(loading);
    EXPECT_TRUE(scope.read(south).isLoading);
    EXPECT_FALSE(scope.read(south).currentTourPlan);
    resultOf(scope.notifier(south).loadInitialData());
    EXPECT_FALSE(scope.read(south).isLoading);
    EXPECT_EQ(scope.read(south).currentTourPlan->rationale, "D");
}

TEST_F(PlanTabTest, AVenueIsShownBeforeItIsStored) {
    const auto shownVenues = [this] {
        QStringList texts;
        for (const auto &tour : scope.read(tourListProvider).value())
            if (tour->id == tourId)
                for (const auto &venue : tour->savedVenues) texts << venue->venueName + " " + venue->location;
        return texts;
    };
    ASSERT_TRUE(runUntil([this] { return !scope.read(tourListProvider).value().isEmpty(); }));
    const Venue club{.venueName = "Brudenell", .location = "Leeds"};
    notifier().updateVenueInState(club.key(), club);
    EXPECT_EQ(shownVenues(), QStringList("Brudenell Leeds"));
    notifier().updateVenueInState(club.key(), {.venueName = "Brudenell Club", .location = "Leeds"});
    EXPECT_EQ(shownVenues(), QStringList("Brudenell Club Leeds")) << "in place of the one with that key";
    EXPECT_TRUE(resultOf(repository()->getTour(scope.read(signedInUserIdProvider), tourId))->savedVenues.isEmpty());
}
