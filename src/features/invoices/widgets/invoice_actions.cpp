#include "features/invoices/widgets/invoice_actions.h"

#include "core/platform/outgoing_files.h"
#include "core/providers/pdf_service_provider.h"
#include "core/utils/file_name.h"
#include "features/invoices/domain/invoice_list.h"
#include "features/invoices/domain/invoice_text.h"
#include "features/mail/domain/mail_template.h"
#include "features/mail/widgets/many_mails.h"
#include "features/papers/domain/paper_status.h"
#include "features/papers/widgets/pdf_preview_dialog.h"
#include "features/settings/providers/date_format_provider.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/shared/widgets/confirmation_dialog.h"
#include "features/shared/widgets/tell_failure.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/presentation/tour_controls.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/tours/providers/tour_rights_provider.h"

namespace {

using Screen = QPointer<QWidget>;

struct OpenInvoice { // as the tour has it now
    Shared<Tour> tour;
    Shared<Invoice> invoice;
    explicit operator bool() const { return invoice != nullptr; }
};

OpenInvoice find(Scope &scope, const QString &tourId, const PaperKey &key) {
    const auto tour = scope.read(tourProvider(tourId)).value();
    return {tour, tour ? paperIn(tour->invoices, key) : nullptr};
}

EmailDraft draftFor(Scope &scope, const OpenInvoice &open) {
    const QString text = mailTemplate(EmailKind::Invoice, *open.tour, scope.read(settingsProvider).data);
    return invoiceText(*open.invoice, *open.tour, text, scope.read(dateFormatProvider));
}

InvoiceMail mailOf(Scope &scope, const QString &tourId, const OpenInvoice &open) {
    return {.tourId = tourId, .invoice = open.invoice, .draft = draftFor(scope, open)};
}

// ---- one of many ----

OpenInvoice findUnissued(Scope &scope, const QString &tourId, const PaperKey &key) {
    const OpenInvoice open = find(scope, tourId, key);
    if (!open) throw std::runtime_error("This invoice was deleted.");
    if (statusOf(*open.invoice) != PaperStatus::Open) throw std::runtime_error("This invoice was issued meanwhile.");
    return open;
}

Task<EmailDraft> write(Scope &scope, OpenInvoice open) { co_return draftFor(scope, open); }

Task<QString> makeFile(Scope &scope, OpenInvoice open) { // its path; the client sees its name
    const QByteArray pdf = co_await scope.read(pdfServiceProvider)->generateInvoiceBytes(open.invoice);
    co_return co_await scope.read(outgoingFilesProvider)
        ->write("Invoice-" + fileNamePart(open.invoice->toName) + ".pdf", pdf);
}

void markMailed(Invoice &invoice) {
    invoice.sent = true;
    if (statusOf(invoice) == PaperStatus::Open) // it may have been paid meanwhile
        invoice.issuedStatus = storedWord(PaperStatus::Issued, DocumentKind::invoice);
}

} // namespace

Task<> previewInvoice(Scope &scope, QWidget *screen, QString tourId, PaperKey key) {
    if (const OpenInvoice open = find(scope, tourId, key))
        co_await showPdfPreviewDialog(scope, screen, mailOf(scope, tourId, open));
}

Task<> downloadInvoice(Scope &scope, QWidget *screen, QString tourId, PaperKey key) {
    if (const OpenInvoice open = find(scope, tourId, key))
        co_await tellFailure(screen, scope.read(pdfServiceProvider)->generateAndSaveInvoice(open.invoice),
                             "The invoice could not be saved: ");
}

Task<> emailInvoice(Scope &scope, QWidget *context, QString tourId, PaperKey key) {
    const Screen screen = context;
    const OpenInvoice open = find(scope, tourId, key);
    if (!open) co_return;
    const InvoiceMail mail = mailOf(scope, tourId, open);
    const Sent sent = co_await mailInvoice(scope, screen, mail);
    if (sent != Sent::No && screen) co_await askAboutInvoice(scope, screen, mail, sent);
}

Task<> deleteInvoice(Scope &scope, QWidget *context, QString tourId, PaperKey key) {
    const Screen screen = context;
    if (!co_await showConfirmationDialog(screen, "Delete Invoice?",
                                         "Are you sure you want to delete this invoice? This action cannot be undone.",
                                         "Delete", {.isDestructive = true}))
        co_return;
    co_await tellProblem(screen, scope.notifier(tourProvider(tourId)).change([key](Tour tour) {
        return withoutPaper(std::move(tour), key);
    }));
}

// ---- all at once ----

Task<> emailAllInvoices(Scope &scope, QWidget *context, QString tourId) {
    const Screen screen = context;
    const QString provider = co_await providerForMany(scope, screen, tourId, "Bulk invoices are");
    const auto tour = scope.read(tourProvider(tourId)).value();
    if (provider.isEmpty() || !screen || !tour) co_return;
    QHash<QString, PaperKey> keys; // by what the mails call them
    QList<MailItem> items;
    for (const auto &invoice : mailableInvoices(*tour)) {
        const QString name = QString::number(items.size());
        keys.insert(name, keyOf(*invoice));
        items.append({name, invoice->toName, invoice->invoiceNumber});
    }
    if (items.isEmpty())
        co_return showSnackBar({.text = "No unissued invoices with valid emails found.", .context = screen});
    const ManyMailsQuestion question{.title = "Email All Invoices?",
                                     .found = "unissued invoices with valid emails",
                                     .document = "invoice PDF",
                                     .recipient = "client"};
    if (!co_await confirmMany(screen, provider, items.size(), question) || !screen) co_return;
    if (scope.read(tourRightsProvider(tourId)).isReadOnly) co_return;

    const auto unissued = [&scope, tourId, keys](const QString &name) {
        return findUnissued(scope, tourId, keys[name]);
    };
    co_await sendMany(scope, screen, provider,
                      {.tourId = tourId,
                       .items = items,
                       .write = [&scope, unissued](const QString &name) { return write(scope, unissued(name)); },
                       .record = changeWhenSent(scope, tourId,
                                                [keys](Tour tour, const QStringList &names) {
                                                    for (const QString &name : names)
                                                        tour = withInvoice(std::move(tour), keys[name], &markMailed);
                                                    return tour;
                                                }),
                       .makeFile = [&scope, unissued](const QString &name) { return makeFile(scope, unissued(name)); },
                       .title = "Sending Invoices",
                       .document = "Invoice"});
}
