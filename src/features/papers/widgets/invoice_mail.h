#pragma once
// An invoice goes to its recipient as PDF, and the tour remembers what has become of it:
//
//     const Sent sent = co_await mailInvoice(scope, this, mail);
//     if (sent != Sent::No) co_await askAboutInvoice(scope, this, mail, sent);
#include "core/async/task.h"
#include "core/services/mail_result.h"
#include "core/state/scope.h"
#include "features/mail/domain/compose_address.h"
#include "features/tours/domain/invoice.h"

class QWidget;

struct InvoiceMail {
    QString tourId;
    Shared<Invoice> invoice;
    EmailDraft draft; // without a recipient when the invoice has no usable address
    std::function<QString()> caution = [] { return QString(); }; // what may keep the user from it by then
};

// As soon as it went out the invoice counts as sent.
Task<Sent> mailInvoice(Scope &scope, QWidget *context, InvoiceMail mail);

// What it counts as now: issued, paid. Of an e-mail that was only drafted, the answer tells that it went out.
Task<> askAboutInvoice(Scope &scope, QWidget *context, InvoiceMail mail, Sent sent);
