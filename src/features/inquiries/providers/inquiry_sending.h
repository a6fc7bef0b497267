#pragma once
// Sends one inquiry after the other, as a LongWork that the user watches and may cancel. One that fails doesn't keep the
// others back.
#include "core/services/gmail_api.h"
#include "features/inquiries/domain/inquiry_report.h"
#include "features/inquiries/providers/inquiry_run.h"
#include "features/mail/domain/compose_address.h"

struct InquiryRoad { // by which they go out
    std::function<Task<MailResult>(EmailDraft draft, std::stop_token stop)> send;
    std::function<Task<bool>()> isOpen; // else the rest has to wait for another time
    std::chrono::milliseconds pause;    // between two of them
};

Task<InquiryReport> sendInquiries(Scope &scope, QString tourId, QList<Inquiry> inquiries, InquiryRoad road,
                                  QSet<QString> justWrittenTo = {}); // see InquiryRun

InquiryRoad gmailRoad(Scope &scope, std::shared_ptr<GmailApi> mailbox, const QString &promoPack);
