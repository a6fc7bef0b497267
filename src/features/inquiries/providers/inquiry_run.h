#pragma once
// One sending of a tour's inquiries, in whatever way. No venue gets the same inquiry twice: that it may have got one is
// on disk before the e-mail leaves, and whoever has been contacted meanwhile, here or elsewhere, is left out.
//
//     const auto run = std::make_shared<InquiryRun>(scope, tourId);
//     const auto next = co_await run->prepare(inquiry);
//     if (next.inquiry) co_await run->record(next.inquiry->venue->key(), co_await send(*next.inquiry));
#include "features/inquiries/domain/open_inquiries.h"
#include "features/tours/providers/tour_notifier.h"

enum class Sent;

struct PreparedInquiry {
    std::optional<Inquiry> inquiry; // as the tour has it now; none when it must not be sent
    Shared<Tour> tour;              // none when this computer can't store what it does
    QString problem;                // why not
};

class InquiryRun : public QObject, public std::enable_shared_from_this<InquiryRun> {
public:
    InquiryRun(Scope &scope, const QString &tourId);

    std::optional<Inquiry> latest(const Tour &tour, const Inquiry &wanted) const; // none when it isn't open any more
    Task<PreparedInquiry> prepare(Inquiry wanted);
    Task<QString> prepareAnyway(Shared<Venue> venue);  // the user means this very one; tells why not, else nothing
    Task<QString> record(QString venueKey, Sent sent); // likewise; what is uncertain is remembered until the user knows

private:
    Scope &scope;
    const std::shared_ptr<TourNotifier> tour;
    const QString computer;
    QSet<QString> writtenTo; // in this run: they may get another one, for another night
};
