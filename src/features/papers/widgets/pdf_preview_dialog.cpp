#include "features/papers/widgets/pdf_preview_dialog.h"

#include "core/providers/pdf_service_provider.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/divider.h"
#include "core/widgets/shown_window.h"
#include "core/widgets/spinner.h"
#include "core/widgets/text_label.h"
#include "core/widgets/typeset_view.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/limit_dialog.h"
#include "features/shared/widgets/tell_failure.h"
#include "features/tours/presentation/tour_controls.h"

namespace {

using Close = CustomAppDialog::Closer<Sent>;

QSize largestSize(QSize window) {
    const int width = window.width() >= wideWindow ? 820 : window.width() * 95 / 100;
    return {width, window.height() * 88 / 100};
}

class InvoicePages : public QWidget {
public:
    InvoicePages(Scope &scope, Shared<Invoice> invoice) {
        setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Expanding);
        auto *column = columnIn(this);
        column->addSpacing(Space::s);
        column->addWidget(new Divider);
        column->addWidget(place = new Spinner(32), 1, Qt::AlignCenter);
        (void)load(scope.read(pdfServiceProvider)->buildInvoiceDocument(std::move(invoice)));
    }

private:
    Task<> load(Task<TypesetDocument> document) {
        QWidget *view = nullptr;
        try {
            TypesetDocument pages = co_await document; // after "new", its memory would leak with a closed dialog
            view = new TypesetView(std::move(pages));
        } catch (const std::exception &failure) {
            view = new TextLabel("The invoice can't be shown: " + QString::fromUtf8(failure.what()),
                                 {.color = &AppTheme::hint, .alignment = Qt::AlignCenter});
        }
        delete place;
        layout()->addWidget(place = view);
    }
    QWidget *place; // of the pages
};

Task<> mailAndClose(Scope &scope, QWidget *dialog, InvoiceMail mail, Close close) {
    const Sent sent = co_await mailInvoice(scope, dialog, mail);
    if (sent != Sent::No) close(sent);
}

} // namespace

Task<> showPdfPreviewDialog(Scope &scope, QWidget *context, InvoiceMail mail) {
    const QPointer<QWidget> window = shownWindow(context); // the invoice's card may be made anew when it is marked
    const bool hasRecipient = !mail.draft.recipient.isEmpty();
    auto *email = new IconButton(AppIcon::mail, hasRecipient ? "Email Invoice" : "No recipient email found",
                                 {.foreground = &AppTheme::selectedTab, .minimumHeight = ButtonHeight::main});
    auto *download = new IconButton(AppIcon::download, "Download PDF",
                                    {.foreground = &AppTheme::hint, .minimumHeight = ButtonHeight::main});
    email->setEnabled(hasRecipient);
    const AppDialogOptions options{.badge = AppIcon::document,
                                   .title = "Invoice Preview",
                                   .subtitle = mail.invoice->invoiceNumber,
                                   .headerActions = {guarded(scope, mail.tourId, email), download},
                                   .minHeight = 10'000,
                                   .closeToolTip = "Close",
                                   .contentPadding = QMargins(),
                                   .contentScrolls = false};
    const auto sent = co_await CustomAppDialog::show<Sent>(context, options, [&](const Close &close) {
        auto *pages = new InvoicePages(scope, mail.invoice);
        limitDialog(pages, &largestSize);
        QObject::connect(email, &Button::clicked, pages,
                         [=, &scope] { (void)email->busyWhile(mailAndClose(scope, pages, mail, close)); });
        QObject::connect(download, &Button::clicked, pages, [=, &scope] {
            const auto saving = scope.read(pdfServiceProvider)->generateAndSaveInvoice(mail.invoice);
            (void)tellFailure(pages, saving, "The invoice could not be saved: ");
        });
        return pages;
    });
    if (sent && window) co_await askAboutInvoice(scope, window, mail, *sent);
}
