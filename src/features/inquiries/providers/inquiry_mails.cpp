#include "features/inquiries/providers/inquiry_mails.h"

#include "core/utils/formatters.h"
#include "features/inquiries/providers/inquiry_run.h"
#include "features/inquiries/providers/inquiry_template.h"
#include "features/mail/providers/promo_pack_provider.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/venue.h"

namespace {

using Inquiries = QHash<QString, Inquiry>; // by key
using Run = std::shared_ptr<InquiryRun>;

Task<EmailDraft> write(Scope &scope, Run run, Inquiry inquiry) {
    const PreparedInquiry next = co_await run->prepare(inquiry);
    if (!next.tour) throw std::runtime_error(next.problem.toStdString());
    if (!next.inquiry) throw NotToBeSent(next.problem.toStdString());
    co_return inquiryEmail(*next.inquiry, *next.tour, inquiryTemplate(scope, *next.tour));
}

Task<QString> record(Run run, Inquiries inquiries, QStringList keys, Sent sent) {
    QString problem;
    for (const QString &key : keys) problem = co_await run->record(inquiries[key].venue->key(), sent);
    co_return problem;
}

} // namespace

MailItem itemOf(const Inquiry &inquiry) {
    const QString night = DateFormat("EEE, MMM d")(inquiry.day->date);
    return {inquiry.key(), inquiry.venue->venueName, night + "  ·  " + inquiry.venue->contactEmail.value_or(QString())};
}

ManyMails inquiryMails(Scope &scope, const QString &tourId, const QList<Inquiry> &inquiries) {
    const auto run = std::make_shared<InquiryRun>(scope, tourId);
    Inquiries byKey;
    ManyMails mails{.tourId = tourId};
    for (const Inquiry &inquiry : inquiries) {
        byKey.insert(inquiry.key(), inquiry);
        mails.items << itemOf(inquiry);
    }
    mails.write = [&scope, run, byKey](const QString &key) { return write(scope, run, byKey[key]); };
    mails.record = [run, byKey](const QStringList &keys, Sent sent) { return record(run, byKey, keys, sent); };
    mails.promoPack = scope.read(promoPackProvider(tourId));
    mails.recordsDoubts = true;
    mails.allSent = [](qsizetype count) { return "Sent " + counted(count, "email") + " successfully."; };
    mails.allOpened = [](qsizetype count) { return "Processed " + counted(count, "inquiry", "inquiries") + '.'; };
    mails.pauseAfterMail = std::chrono::milliseconds(1500);
    mails.pauseAfterDraft = std::chrono::milliseconds(500);
    return mails;
}
