#include "features/inquiries/providers/inquiry_sending.h"

#include "core/async/stop_token.h"
#include "core/providers/connectivity_notifier.h"
#include "features/inquiries/providers/inquiry_template.h"
#include "features/tours/domain/venue.h"

namespace {

EmailDraft draftOf(Scope &scope, const PreparedInquiry &next) {
    return inquiryEmail(*next.inquiry, *next.tour, inquiryTemplate(scope, *next.tour));
}

Task<bool> isMailboxOpen(Scope &scope, std::shared_ptr<GmailApi> mailbox) {
    co_return !scope.read(isOfflineProvider) && co_await mailbox->isUsable();
}

void add(InquiryReport &report, const Inquiry &inquiry, const MailResult &result) {
    if (result.sent == Sent::Yes) report.sent << inquiry;
    if (result.sent == Sent::Maybe) report.uncertain << inquiry;
    if (result.sent == Sent::No) report.unsent.append({inquiry, result.problem});
}

Task<MailResult> sendOne(Scope &scope, std::shared_ptr<InquiryRun> run, Inquiry inquiry, InquiryRoad road,
                         std::stop_token stop) {
    const PreparedInquiry next = co_await run->prepare(inquiry);
    if (!next.inquiry) co_return MailResult{next.mayHaveIt ? Sent::Maybe : Sent::No, next.problem};
    MailResult result;
    if (!stop.stop_requested()) result = co_await road.send(draftOf(scope, next), stop);
    if (stop.stop_requested() && result.sent == Sent::No) result.problem.clear();
    const QString problem = co_await run->record(inquiry.venue->key(), result.sent);
    if (!problem.isEmpty() && result.sent == Sent::Yes) co_return MailResult{Sent::Maybe, problem};
    co_return result;
}

} // namespace

Task<InquiryReport> sendInquiries(Scope &scope, QString tourId, QList<Inquiry> inquiries, InquiryRoad road,
                                  QSet<QString> justWrittenTo) {
    const int count = int(inquiries.size());
    const auto clock = scope.read(clockProvider);
    const WorkRun work = scope.notifier(inquiryWorkProvider(tourId)).begin("Sending...", count);
    const std::stop_token stop = work.stopToken();
    const auto run = std::make_shared<InquiryRun>(scope, tourId, justWrittenTo);
    InquiryReport report;
    bool isOver = false;
    for (int i = 0; i < count; ++i) {
        if (isOver || work.isStopped()) {
            report.unsent.append({inquiries[i], {}});
            continue;
        }
        const int sent = int(report.sent.size() + report.uncertain.size());
        work.tell(QString("Sending %1 of %2...").arg(sent).arg(count), sent, count);
        const MailResult result = co_await sendOne(scope, run, inquiries[i], road, stop);
        add(report, inquiries[i], result);
        isOver = result.sent == Sent::No && !co_await road.isOpen();
        if (i + 1 < count && !isOver) co_await pause(clock, road.pause, stop);
    }
    co_return report;
}

InquiryRoad gmailRoad(Scope &scope, std::shared_ptr<GmailApi> mailbox, const QString &promoPack) {
    return {.send =
                [mailbox, promoPack](const EmailDraft &draft, std::stop_token stop) {
                    OutgoingMail mail{.recipient = draft.recipient, .subject = draft.subject, .body = draft.body};
                    if (!promoPack.isEmpty()) mail.files << promoPack;
                    return mailbox->sendEmail(std::move(mail), stop);
                },
            .isOpen = [&scope, mailbox] { return isMailboxOpen(scope, mailbox); },
            .pause = std::chrono::milliseconds(1500)};
}
