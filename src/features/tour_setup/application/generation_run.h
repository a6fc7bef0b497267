#pragma once
// One generation of a tour, from its creation to its route. What it finds is stored step by step, so that it outlives a
// crash. Each step goes on with the venues that the one before left.
//
// Whatever it waits for goes through wanted(): a run that is stopped goes no further than that. What it asks of others
// goes through online(), so that a connection that is lost for hours costs time and nothing else.
#include "core/async/clock.h"
#include "core/async/freed_on_worker.h"
#include "core/async/stop_token.h"
#include "core/providers/connectivity_notifier.h"
#include "core/state/scope.h"
#include "features/tour_setup/domain/generation_choice.h"
#include "features/tours/data/tour_key.h"
#include "features/tours/domain/background_tour_state.h"
#include "features/tours/providers/tour_outcome.h"

#include <stop_token>

class AgentService;
class TourRepository;
struct FoundCapacity;
struct FoundContact;

class GenerationRun : public Notifier<TourKey> { // the tour's id is empty until it is there
public:
    GenerationRun(Ref &ref, const QString &number);
    void begin(const WizardTourData &given);
    const WizardTourData &wishes() const { return answers; }
    Task<QString> discard(); // the tour, when a run that was stopped has come to its end; see cancelProcessing()

private:
    Task<> run();
    Task<> createTour();
    Task<> runAutoSetup();

    // Where venues are found, maybe thousands.
    using Leads = FreedOnWorker<VenueRefs>;
    Task<Leads> findVenues();
    Task<> keepLeads(VenueRefs venues);
    Task<VenueRefs> findByPlace();
    Task<VenueRefs> findByArtists();
    Task<QStringList> citiesToSearch();
    Task<VenueRefs> venuesIn(VenueSearch search);
    Task<VenueRefs> collectShows(QString slug);
    Task<QStringList> similarArtists(QString slug);

    // Which of them suit.
    Task<VenueRefs> checkCapacities(Leads leads);
    Task<> findCapacities(VenueRefs venues, std::shared_ptr<QList<FoundCapacity>> found);
    Task<VenueRefs> verifyStatus(VenueRefs venues);
    Task<VenueRefs> locate(VenueRefs venues);
    Task<> findPlaces(VenueRefs venues);
    Task<VenueRefs> checkAvailability(VenueRefs venues);
    Task<QSet<QString>> readCalendars(VenueRefs venues); // gives the keys of those that are taken on all days

    // The tour that is made of them.
    Task<> chooseVenues(VenueRefs venues);
    Task<> fetchScores(VenueRefs venues);
    Task<> findContacts();
    Task<> searchContacts(VenueRefs venues);
    Task<> storeContact(FoundContact found, Shared<Venue> asked);
    Task<> planRoute();

    bool isStopped() const { return stop.stop_requested(); }
    template<class T> Task<T> wanted(Task<T> work); // its result, unless the run was stopped meanwhile
    // What it finds while the connection is gone says nothing of the venues. So it waits for one, and asks again when it
    // was lost meanwhile.
    template<class Ask> std::invoke_result_t<Ask> online(int step, Ask ask);
    Task<> untilOnline(int step);
    Task<bool> tried(Task<> work); // whether it worked; the tour can do without it
    Task<Shared<Tour>> stored(Task<TourOutcome> change);
    Task<Shared<Tour>> change(std::function<Tour(Tour latest)> edit);
    Task<Shared<Tour>> latestTour();
    Task<> learn(VenueRefs venues, VenueEdit edit);
    Task<VenueRefs> asStored(VenueRefs venues); // as the tour knows them by now

    void tell(int step, const QString &message, ProcessingStatus status = ProcessingStatus::InProgress) const;
    void complete(int step, const QString &message) const { tell(step, message, ProcessingStatus::Completed); }

    const TourKey &key() const { return state(); }

    WizardTourData answers;
    const std::shared_ptr<TourRepository> repository;
    const std::shared_ptr<AgentService> agent;
    std::stop_token stop;
    bool hasSearchFailed = false; // in one place at least
    std::optional<Task<>> running;
    bool wasOffline = false; // since untilOnline()
};

inline constexpr NotifierFamily<GenerationRun> generationRunProvider; // by its number: an earlier one may still end

struct GenerationStopped {}; // no std::exception: nobody on the way takes it for a failure

// Ends the run, with its reason at one step.
struct GenerationFailure : std::runtime_error {
    GenerationFailure(int step, const QString &reason, QString rest = "Process failed")
        : std::runtime_error(reason.toStdString()), step(step), rest(std::move(rest)) {}
    int step;
    QString rest; // for all others that have not ended
};

template<class T> bool isWithoutResult(const Task<T> &ended) {
    try {
        if constexpr (requires { ended.result().has_value(); })
            return !ended.result().has_value();
        else
            return (void)ended.result(), false;
    } catch (const std::exception &) {
        return true;
    }
}

template<class T> Task<T> GenerationRun::wanted(Task<T> work) {
    co_await work.finish();
    if (!isStopped()) co_return co_await work;
    (void)isWithoutResult(work); // that it was given up is no failure that the log should tell
    throw GenerationStopped();
}

template<class Ask> std::invoke_result_t<Ask> GenerationRun::online(int step, Ask ask) {
    constexpr auto timeToNoticeLostConnection = std::chrono::seconds(10);
    for (bool isAgain = false;; isAgain = true) {
        co_await untilOnline(step);
        const auto answer = ask();
        co_await answer.finish();
        if (isWithoutResult(answer)) co_await pause(scope.read(clockProvider), timeToNoticeLostConnection, stop);
        const bool isLost = scope.read(isOfflineProvider) || (wasOffline && !isAgain); // else it might never end
        if (isStopped() || !isLost) co_return co_await wanted(answer);
    }
}
