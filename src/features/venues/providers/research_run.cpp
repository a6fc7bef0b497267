#include "features/venues/providers/research_run.h"

#include "core/log/debug_print.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/tours/data/venue_files.h"
#include "features/tours/domain/venue_summary.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "features/venues/providers/capacity_search.h"
#include "features/venues/providers/venue_filters_notifier.h"
#include "features/venues/providers/venue_research.h"
#include "features/venues/providers/venue_summary_notifier.h"

QString textOf(const std::exception &error) { return QString::fromUtf8(error.what()); }

ResearchRun::ResearchRun(Scope &scope, const QString &tourId, const QString &text)
    : scope(scope),
      key{scope.read(signedInUserIdProvider), tourId},
      repository(scope.read(tourRepositoryProvider)),
      agent(scope.read(agentServiceProvider)),
      work(scope.notifier(researchWorkProvider(tourId)).begin(text, 100)) {}

Task<QList<Shared<Venue>>> ResearchRun::knownVenuesNow() {
    const auto now = co_await tour();
    if (!now) co_return {};
    co_return knownVenues(co_await repository->venueFiles().processVenueData(key.userId, now), *now);
}

Task<bool> ResearchRun::hasTour() { co_return co_await tour() != nullptr; }

Task<ResearchFilter> ResearchRun::filter() {
    const auto now = co_await tour();
    co_return ResearchFilter(scope.read(venueFiltersProvider(key.tourId)),
                             now ? ResearchChoices::of(now->notes) : ResearchChoices());
}

Task<> ResearchRun::findCapacities(bool readsPages, int progress) {
    const ResearchFilter wanted = co_await filter();
    auto venues = co_await knownVenuesNow();
    venues.removeIf([&](const Shared<Venue> &venue) {
        const bool hasAnswer = !lacksCapacity(*venue) || venue->capacity == "Error";
        return hasAnswer || asked.contains(venue->key()) || !wanted.isOfCountry(*venue);
    });
    if (venues.isEmpty() || isStopped()) co_return;
    for (const auto &venue : std::as_const(venues)) asked << venue->key();
    tell(QString("Fetching capacities for %1 venues...").arg(venues.size()), progress);
    const std::weak_ptr<ResearchRun> run = shared_from_this();
    const auto tellVenue = [run, progress](const QString &text, int) {
        if (const auto running = run.lock()) running->tell(text, progress);
    };
    try {
        co_await searchCapacities(scope, key.tourId, venues,
                                  {.readsPages = readsPages, .tell = tellVenue, .stop = stop()});
    } catch (const Abandoned &) {
        throw;
    } catch (const std::exception &error) {
        debugPrint("[VenueCollection] Error fetching capacities: " + textOf(error));
    }
}

Task<> ResearchRun::showFindings() { return scope.notifier(venueSummaryProvider(key.tourId)).loadVenueSummary(); }
