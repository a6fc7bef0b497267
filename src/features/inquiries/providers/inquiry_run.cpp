#include "features/inquiries/providers/inquiry_run.h"

#include "core/async/stop_token.h"
#include "core/platform/preferences.h"
#include "core/services/gmail_api.h"
#include "core/values/ids.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/itinerary/domain/itinerary_changes.h"
#include "features/tours/domain/venue.h"
#include "features/tours/providers/tour_repository_provider.h"

namespace {

// Two computers that begin in the same moment overlook each other until both have uploaded that.
constexpr std::chrono::seconds untilHeard(3);
constexpr std::chrono::seconds longestExchange(20);

QString nameOfComputer(KeyValueStore &preferences) {
    const QString key = "computerId";
    if (!preferences.contains(key)) (void)preferences.set(key, randomUuid());
    return preferences.value(key).toString();
}

Task<> endAfter(Task<> work, std::stop_source waiting) {
    co_await work.finish();
    waiting.request_stop();
}

Tour asItIs(Tour tour) { return tour; }

} // namespace

InquiryRun::InquiryRun(Scope &scope, const QString &tourId)
    : tour(TourNotifier::keep(scope, tourId)),
      repository(scope.read(tourRepositoryProvider).get()),
      clock(scope.read(clockProvider)),
      userId(scope.read(signedInUserIdProvider)),
      tourId(tourId),
      trace{.id = randomUuid(), .computer = nameOfComputer(*scope.read(preferencesProvider))} {}

Task<TourOutcome> InquiryRun::writeTrace() {
    return tour->change([trace = trace](Tour latest) { return withTrace(std::move(latest), trace); });
}

Task<Elsewhere> InquiryRun::begin(std::stop_token stop) {
    trace.since = clock->now();
    co_await tour->change([trace = trace](Tour latest) {
        const auto wasMine = [&trace](const InquiryTrace &other) { return other.computer == trace.computer; };
        return withTrace(withTracesEnded(std::move(latest), wasMine), trace); // a program that was killed left it
    });
    for (const bool isAgain : {false, true}) {
        if (isAgain && !co_await pause(clock, untilHeard, stop)) break;
        if (!co_await isInStep(stop)) co_return Elsewhere::Unknown;
        const TourOutcome latest = co_await tour->change(&asItIs);
        if (!latest) break;
        for (const InquiryTrace &other : inquiryTraces(*latest.tour))
            if (other.since && other.computer != trace.computer) co_return Elsewhere::Sending;
    }
    co_return Elsewhere::Quiet;
}

Task<bool> InquiryRun::isInStep(std::stop_token stop) {
    if (!repository) co_return false;
    const Task<> exchange = repository->syncToCloud(userId, tourId);
    std::stop_source waiting;
    const std::stop_callback cancelled(stop, [waiting]() mutable { waiting.request_stop(); });
    (void)endAfter(exchange, waiting);
    co_await pause(clock, longestExchange, waiting.get_token());
    co_return exchange.ready() && repository && !repository->isNewerHere(userId, tourId, repository->moment());
}

Task<> InquiryRun::takeOver() {
    co_await tour->change([id = trace.id](Tour latest) {
        return withTracesEnded(std::move(latest), [&id](const InquiryTrace &other) { return other.id != id; });
    });
}

Task<PreparedInquiry> InquiryRun::prepare(Inquiry wanted) {
    const QString key = wanted.key(), venue = wanted.venue->key();
    const auto find = [key](const Tour &tour, const QSet<QString> &mine) -> std::optional<Inquiry> {
        for (const Inquiry &inquiry : openInquiries(tour, mine))
            if (inquiry.key() == key) return inquiry;
        return std::nullopt;
    };
    InquiryTrace next = trace;
    next.uncertain << venue;
    const TourOutcome outcome = co_await tour->change([find, next, mine = writtenTo](Tour latest) {
        return find(latest, mine) ? withTrace(std::move(latest), next) : latest;
    });
    if (!outcome) co_return PreparedInquiry{.problem = outcome.problem};
    if (!inquiryTraces(*outcome.tour).contains(next)) {
        const bool mayHaveIt = uncertainVenues(*outcome.tour).contains(venue);
        co_return PreparedInquiry{.problem = "Somebody has contacted the venue or changed the show meanwhile.",
                                  .mayHaveIt = mayHaveIt};
    }
    trace = next;
    co_return PreparedInquiry{.inquiry = find(*outcome.tour, writtenTo + QSet{venue}), .tour = outcome.tour};
}

Task<QString> InquiryRun::prepareAnyway(QString venueKey) {
    trace.uncertain << venueKey;
    co_return (co_await writeTrace()).problem;
}

Task<QString> InquiryRun::record(QString venueKey, Sent sent) {
    if (sent != Sent::No) writtenTo << venueKey;
    if (sent == Sent::Maybe) co_return QString();
    trace.uncertain.removeOne(venueKey);
    const TourOutcome outcome = co_await tour->change([trace = trace, venueKey, sent](Tour latest) {
        latest = withTrace(std::move(latest), trace);
        return sent == Sent::Yes ? withContacted(std::move(latest), venueKey, true) : latest;
    });
    co_return outcome.problem;
}

Task<> InquiryRun::end() {
    trace.since.reset();
    co_await writeTrace();
}
