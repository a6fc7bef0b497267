#include "features/itinerary/providers/venue_dates_notifier.h"

#include "core/async/clock.h"
#include "core/log/debug_print.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/itinerary/domain/itinerary_changes.h"
#include "features/itinerary/domain/venue_availability.h"
#include "features/research/application/agent_service.h"
#include "features/research/domain/busy_dates.h"
#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_findings.h"
#include "features/tours/providers/tour_repository_provider.h"

VenueDatesNotifier::VenueDatesNotifier(Ref &ref, QString tourId) : Notifier(ref, {}), tourId(std::move(tourId)) {}

Task<FreeDates> VenueDatesNotifier::fetchAndSetAvailableDates(Shared<Venue> venue) {
    const QString key = venue->key();
    if (!isLookupableVenueId(venue->venueId) || state().contains(key)) co_return {};
    change([&key](QStringList &keys) { keys << key; });
    FreeDates found;
    try {
        found = co_await lookUp(venue);
    } catch (const std::exception &error) {
        found.message = "Failed to fetch available dates: " + QString::fromUtf8(error.what());
    }
    change([&key](QStringList &keys) { keys.removeAll(key); });
    co_return found;
}

Task<FreeDates> VenueDatesNotifier::lookUp(Shared<Venue> venue) {
    const QString userId = scope.read(signedInUserIdProvider);
    const auto repository = scope.read(tourRepositoryProvider);
    const auto tour = co_await repository->getTour(userId, tourId);
    const QDate today = scope.read(clockProvider)->now().date();
    if (!tour) co_return {};
    if (const QString problem = availabilityProblem(*tour, today); !problem.isEmpty()) co_return {{}, problem};

    const QDate last = tour->endDate->date();
    const auto busy = co_await scope.read(agentServiceProvider)->fetchVenueBusyDates(venue, last);
    if (!busy) co_return {{}, "The venue's calendar could not be read. Its free dates stay as they are."};
    const QList<QDate> ahead = candidateDates(std::max(tour->startDate->date(), today), last);
    QList<QDate> free = freeDates(ahead, *busy);
    const auto now = co_await repository->change(
        userId, tourId, [key = venue->key(), free](Tour tour) { return withFreeDates(std::move(tour), key, free); });
    if (now)
        for (const auto &saved : now->savedVenues)
            if (saved->key() == venue->key()) venue = saved;
    free.removeIf([&venue](QDate date) { return isDeclined(*venue, date); });
    if (free.isEmpty()) co_return {free, "No future available dates found for this venue within the tour range."};
    co_return {free, {}};
}

Task<std::optional<bool>> VenueDatesNotifier::fetchVenueUpdatesFromCloud() {
    const QString userId = scope.read(signedInUserIdProvider);
    const auto repository = scope.read(tourRepositoryProvider);
    const auto before = userId.isEmpty() ? nullptr : co_await repository->getTour(userId, tourId);
    if (!before) co_return std::nullopt;
    try {
        co_await repository->refreshTour(userId, tourId);
        const auto now = co_await repository->getTour(userId, tourId);
        co_return now &&hasNewAnswers(*before, *now);
    } catch (const std::runtime_error &error) {
        debugPrint("[Itinerary] Answers of venues were not taken over: " + QString::fromUtf8(error.what()));
        co_return std::nullopt;
    }
}
