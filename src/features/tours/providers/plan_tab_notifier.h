#pragma once
// The planning of one tour. It follows what is stored of the tour, whoever stored it, and lives as long as the program:
// a synchronisation brings new data and leaves searches and filters alone.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/tours/domain/research_choices.h"
#include "features/tours/providers/plan_tab_state.h"

class TourRepository;

class PlanTabNotifier : public Notifier<PlanTabState> {
public:
    PlanTabNotifier(Ref &ref, QString tourId);
    void started() override;

    Task<> loadInitialData();
    Task<> syncTourDataInBackground(); // with the web service's copy
    void stopAllActions();             // what is loaded then is shown with the next loading

    // Of the archive; the plan in use takes its place among the earlier ones.
    Task<> setActiveTourPlan(int position);
    Task<> prepareForNewItinerary(); // the plan in use goes to the archive
    Task<> saveCurrentPlans();       // the plan in use as it is shown

    Task<> updateTourNote(QString userId, QString title, QString content); // also of a user who has signed out since
    void updateVenueInState(const QString &key, const Venue &venue); // shown among the saved ones before it is stored
    void dismissError();

private:
    void showTour(const Tour &tour);
    void showChoices(const Tour &tour);
    Task<> loadVenues(QString userId);
    Task<> changePlans(std::function<Records<TourPlan>(Records<TourPlan>)> change);

    const QString tourId;
    const std::shared_ptr<TourRepository> repository;
    Shared<TourPlan> storedPlan; // in use, as it was when it was shown
    bool isStopped = false;
    bool isBeginningAnew = false; // no plan is in use until a new one is stored
    bool hasShownChoices = false;
    ResearchChoices shownChoices;
    QStringList shownSlugs;
};

inline constexpr NotifierFamily<PlanTabNotifier> planTabProvider; // by tour id
