#pragma once
// One sending of a tour's inquiries, in whatever way. No venue gets the same inquiry twice: that it may have got one is
// on disk before the e-mail leaves, and who sends for the same tour on another computer is noticed.
//
//     const auto run = std::make_shared<InquiryRun>(scope, tourId);
//     if (co_await run->begin(stop) != Elsewhere::Quiet && !co_await isMeantAnyway()) co_return;
//     const auto next = co_await run->prepare(inquiry);
//     if (next.inquiry) co_await run->record(*next.inquiry, co_await send(*next.inquiry));
//     co_await run->end();
#include "core/async/clock.h"
#include "features/inquiries/domain/inquiry_trace.h"
#include "features/inquiries/domain/open_inquiries.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/work/providers/long_work.h"

enum class Sent;
class TourApi;
class TourRepository;

enum class Elsewhere {
    Quiet,
    Sending, // another computer has begun, too, and may still be at it
    Unknown, // the web service doesn't tell
};

struct PreparedInquiry {
    std::optional<Inquiry> inquiry; // as the tour has it now; none when it must not be sent
    Shared<Tour> tour;
    QString problem;        // why not
    bool mayHaveIt = false; // it was begun elsewhere
};

class InquiryRun : public QObject, public std::enable_shared_from_this<InquiryRun> {
public:
    // justWrittenTo: by the run that this one goes on with; keys of venues
    InquiryRun(Scope &scope, const QString &tourId, QSet<QString> justWrittenTo = {});

    Task<Elsewhere> begin(std::stop_token stop); // takes some seconds
    // From whoever still sends elsewhere. To whom he wrote last has to be asked, unless he tells it when he ends.
    Task<> takeOver(std::stop_token stop);

    std::optional<Inquiry> latest(const Tour &tour, const Inquiry &wanted) const; // none when it isn't open any more
    Task<PreparedInquiry> prepare(Inquiry wanted);
    Task<QString> prepareAnyway(Shared<Venue> venue);  // the user means this very one; tells why not, else nothing
    Task<QString> record(QString venueKey, Sent sent); // likewise
    Task<> end();                                      // what is uncertain is remembered until the user knows it

private:
    using EditTrace = std::function<void(InquiryTrace &trace)>;
    TourNotifier::Change traced(EditTrace edit) const; // that of this computer
    Task<bool> isInStep(std::stop_token stop);         // with the web service
    Task<bool> isSeenByOthers(InquiryTrace trace, std::stop_token stop);
    Task<> tidyUp(QList<InquiryTrace> last);

    const std::shared_ptr<TourNotifier> tour;
    const QPointer<TourRepository> repository;
    const QPointer<TourApi> web;
    const std::shared_ptr<Clock> clock;
    const QString userId, tourId, computer;
    QSet<QString> writtenTo;
};

inline constexpr NotifierFamily<LongWork> inquiryWorkProvider; // by tour id
