#include "features/settings/application/news_of_tours.h"

#include "core/async/clock.h"
#include "core/async/in_time.h"
#include "core/http/http_client.h"
#include "core/platform/atomic_file.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/tours/providers/tour_repository_provider.h"

namespace {

constexpr qsizetype enoughFailures = 3, atOnce = 6; // Qt opens no more connections to one host
constexpr std::chrono::seconds longestWait(10);     // for one of them
constexpr int noSuchTour = 404;

} // namespace

NewsOfTours::NewsOfTours(Scope &scope, QString userId, QStringList tourIds)
    : scope(scope), userId(std::move(userId)), tourIds(std::move(tourIds)) {}

Task<NewsOfTours::Reading> NewsOfTours::next() {
    const qsizetype place = given++;
    const qsizetype end = unanswered == place ? enoughFailures : place + atOnce; // until the first answer
    while (readings.size() < std::min(end, tourIds.size()) && unanswered < enoughFailures)
        readings << read(tourIds[readings.size()]);
    if (place >= readings.size()) co_return Unanswered;
    const Reading reading = co_await readings[place];
    if (reading == Unanswered) ++unanswered;
    co_return reading;
}

Task<NewsOfTours::Reading> NewsOfTours::read(QString tourId) {
    if (scope.read(signedInUserIdProvider) != userId) co_return Unanswered;
    try {
        const Task<> reading = scope.read(tourRepositoryProvider)->refreshTour(userId, tourId);
        if (!co_await inTime(*this, reading, scope.read(clockProvider)->delay(longestWait))) co_return Unanswered;
        co_await reading;
        co_return Done;
    } catch (const FileError &) {
        throw;
    } catch (const HttpFailure &failure) {
        const bool isGone = failure.status() == noSuchTour && failure.json().isMap(); // else a page of the network
        co_return isGone ? Gone : Unanswered;
    } catch (const std::exception &) {
        co_return Unanswered;
    }
}
