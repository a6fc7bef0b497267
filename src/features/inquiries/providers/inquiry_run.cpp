#include "features/inquiries/providers/inquiry_run.h"

#include "core/platform/preferences.h"
#include "core/providers/today_notifier.h"
#include "core/services/mail_result.h"
#include "core/values/ids.h"
#include "features/inquiries/domain/inquiry_trace.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/venue.h"

namespace {

QString nameOfComputer(KeyValueStore &preferences) {
    const QString key = "computerId";
    if (!preferences.contains(key)) (void)preferences.set(key, randomUuid());
    return preferences.value(key).toString();
}

Tour withDoubt(Tour tour, const QString &computer, const QString &mark, const Venue &venue) {
    tour = withoutOldDoubts(std::move(tour));
    InquiryTrace trace = traceOf(tour, computer);
    trace.mark = mark;
    trace.uncertain.append({venue.key(), venue.contactEmail.value_or(QString())});
    return withTrace(std::move(tour), trace);
}

Tour withoutDoubt(Tour tour, const QString &computer, const QString &venueKey) {
    InquiryTrace trace = traceOf(tour, computer);
    const auto venue = std::ranges::find(trace.uncertain, venueKey, &InquiredVenue::key);
    if (venue == trace.uncertain.end()) return tour;
    trace.uncertain.erase(venue); // it may be in doubt for another night, too
    return withTrace(std::move(tour), trace);
}

std::optional<Inquiry> inquiryIn(const Tour &tour, QDate today, const QString &key,
                                 const QSet<QString> &justWrittenTo) {
    for (const Inquiry &inquiry : openInquiries(tour, today, justWrittenTo))
        if (inquiry.key() == key) return inquiry;
    return std::nullopt;
}

} // namespace

InquiryRun::InquiryRun(Scope &scope, const QString &tourId)
    : scope(scope),
      tour(TourNotifier::keep(scope, tourId)),
      computer(nameOfComputer(*scope.read(preferencesProvider))) {}

std::optional<Inquiry> InquiryRun::latest(const Tour &tour, const Inquiry &wanted) const {
    return inquiryIn(tour, scope.read(todayProvider), wanted.key(), writtenTo);
}

Task<PreparedInquiry> InquiryRun::prepare(Inquiry wanted) {
    const QString key = wanted.key(), venue = wanted.venue->key(), mark = randomUuid();
    const QDate today = scope.read(todayProvider);
    const TourOutcome outcome =
        co_await tour->change([key, today, mark, computer = computer, mine = writtenTo](const Tour &latest) {
            const auto inquiry = inquiryIn(latest, today, key, mine);
            return inquiry ? withDoubt(latest, computer, mark, *inquiry->venue) : latest;
        });
    if (!outcome) co_return PreparedInquiry{.problem = outcome.problem};
    PreparedInquiry next{.tour = outcome.tour};
    if (traceOf(*outcome.tour, computer).mark == mark)
        next.inquiry = inquiryIn(*outcome.tour, today, key, writtenTo + QSet{venue});
    else if (wanted.day->date.date() < today)
        next.problem = "The night is over.";
    else if (uncertainVenues(*outcome.tour).contains(venue))
        next.problem = "It may have got one already.";
    else
        next.problem = "Somebody has contacted the venue or changed the show meanwhile.";
    co_return next;
}

Task<QString> InquiryRun::prepareAnyway(Shared<Venue> venue) {
    const TourOutcome outcome = co_await tour->change([venue, computer = computer, mark = randomUuid()](Tour latest) {
        return withDoubt(std::move(latest), computer, mark, *venue);
    });
    co_return outcome.problem;
}

Task<QString> InquiryRun::record(QString venueKey, Sent sent) {
    if (sent != Sent::No) writtenTo << venueKey;
    if (sent == Sent::Maybe) co_return QString();
    const TourOutcome outcome = co_await tour->change([venueKey, sent, computer = computer](Tour latest) {
        if (sent == Sent::Yes) return withCertainty(std::move(latest), {venueKey}, true);
        return withoutDoubt(std::move(latest), computer, venueKey);
    });
    co_return outcome.problem;
}
