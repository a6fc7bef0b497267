#include "features/invoices/presentation/invoice_tab_page.h"

#include "core/utils/formatters.h"
#include "core/utils/number_format.h"
#include "features/invoices/domain/invoice_list.h"
#include "features/invoices/domain/invoice_text.h"
#include "features/invoices/providers/invoice_tab_notifier.h"
#include "features/invoices/widgets/invoice_actions.h"
#include "features/invoices/widgets/invoice_card.h"
#include "features/invoices/widgets/invoice_creator.h"
#include "features/invoices/widgets/show_pricing_view.h"
#include "features/mail/widgets/tour_template_section.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/providers/tour_notifier.h"

namespace {

PapersShown shownInvoices(const Tour &tour) {
    PapersShown shown{.papers = invoiceEntries(tour), .hasMailable = !mailableInvoices(tour).isEmpty()};
    const InvoiceFigures figures = figuresOf(shown.papers);
    shown.metrics = {{"Total invoiced", wholeMoney(figures.invoiced), counted(shown.papers.size(), "total invoice"),
                      AppIcon::document},
                     {"Collected", wholeMoney(figures.collected), "Collected", AppIcon::checkCircle},
                     {"Outstanding", wholeMoney(figures.outstanding), "Awaiting payment", AppIcon::pending},
                     {"Drafts", QString::number(figures.drafts), "Not issued", AppIcon::edit}};
    return shown;
}

QWidget *makeTemplateView(Scope &scope, const QString &tourId) {
    const TemplateReset reset{.title = "Reset Email Template?",
                              .text = "This will reset your custom email template to the default version based on your "
                                      "role settings.\n\nThis action cannot be undone.",
                              .confirm = "Reset to Default",
                              .done = "Email template reset to default"};
    return new TourTemplateSection(scope, tourId,
                                   {.kind = EmailKind::Invoice,
                                    .title = "Invoice Email Template",
                                    .description = "Configure the default email template used when emailing invoices "
                                                   "to venues and clients.",
                                    .variables = invoiceVariables(),
                                    .reset = reset});
}

} // namespace

InvoiceTabPage::InvoiceTabPage(Scope &scope, const QString &tourId, QWidget *parent)
    : PapersPage(
          scope, tourId,
          {.kind = DocumentKind::invoice,
           .views = {{"Invoices", AppIcon::document},
                     {"Show pricing", AppIcon::money, [&scope, tourId] { return new ShowPricingView(scope, tourId); }},
                     {"Template", AppIcon::mail, [&scope, tourId] { return makeTemplateView(scope, tourId); }}},
           .filters = {{InvoiceFilter::isPaid, "Paid"},
                       {InvoiceFilter::isAwaited, "Awaiting payment"},
                       {InvoiceFilter::isDraft, "Drafts"}},
           .texts = {.searchHint = "Search invoices…",
                     .noMatch = "No matching invoices found",
                     .none = "No invoices created yet",
                     .invitation = "Create your first invoice to bill venues and track your tour revenue.",
                     .first = "Create First Invoice",
                     .newPaper = "Create Invoice",
                     .mailAll = "Email All Invoices"},
           .read = &shownInvoices,
           .makeCard =
               [this, &scope, tourId](const PaperKey &key) {
                   return new InvoiceCard(scope, tourId, key, [this, &scope, tourId](const Invoice &invoice) {
                       scope.notifier(invoiceTabProvider(tourId)).startEditingInvoice(invoice);
                       openCreator();
                   });
               },
           .makeCreator = [this, &scope,
                           tourId] { return new InvoiceCreator(scope, tourId, [this] { closeCreator(); }); },
           .onMailAll = [this, &scope, tourId] { (void)emailAllInvoices(scope, this, tourId); }},
          parent) {
    const InvoiceDraft &begun = scope.read(invoiceTabProvider(tourId)).draft; // before the user opened another tour
    if (begun.edited || !begun.recipients.isEmpty()) openCreator();
    scope.watch(tourProvider(tourId), this, [this, &scope, tourId](const AsyncValue<Shared<Tour>> &tour) {
        if (!tour.hasValue()) return;
        InvoiceTabNotifier &invoices = scope.notifier(invoiceTabProvider(tourId));
        invoices.followFees(**tour.data);
        const QString number = invoices.takeBackLostChanges(**tour.data);
        if (number.isEmpty()) return;
        openCreator();
        showSnackBar({.text = number +
                              " was issued or paid on another computer meanwhile and stays as it is there. Your "
                              "changes are in the editor again.",
                      .background = warningColor,
                      .duration = std::chrono::seconds(10)});
    });
}
