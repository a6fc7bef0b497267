#include "features/invoices/widgets/invoice_card.h"

#include "core/utils/formatters.h"
#include "core/utils/number_format.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/divider.h"
#include "core/widgets/pill.h"
#include "core/widgets/text_label.h"
#include "core/widgets/wrap_layout.h"
#include "features/invoices/widgets/invoice_actions.h"
#include "features/papers/widgets/paper_action.h"
#include "features/papers/widgets/paper_status_chip.h"
#include "features/settings/providers/date_format_provider.h"
#include "features/shared/widgets/app_tap_area.h"
#include "features/shared/widgets/interactive_hover_builder.h"
#include "features/tours/domain/venue_findings.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/tours/providers/tour_rights_provider.h"

namespace {

const CardLook resting{.radius = Radius::large, .shadows = AppStyles::shadowSubtle()},
    raised{.border = &AppTheme::primary, .radius = Radius::large, .shadows = AppStyles::shadowMedium()};

QColor primaryTint() { return withOpacity(AppTheme::current().primary, 0.12); }

QString detailsOf(const Invoice &invoice, const DateFormat &dateFormat) {
    const QString due = "Due: " + (invoice.dueDate ? dateFormat(*invoice.dueDate) : "N/A");
    const auto count = invoice.items.size();
    return count == 0 ? due : due + "  •  " + counted(count, "line item");
}

// The client of another invoice with its number, which a computer without a connection may have given out, too.
QString otherClient(const Invoice &invoice, const Tour &tour) {
    for (const auto &other : tour.invoices)
        if (other->invoiceNumber == invoice.invoiceNumber && keyOf(*other) != keyOf(invoice)) return other->toName;
    return {};
}

} // namespace

InvoiceCard::InvoiceCard(Scope &scope, QString tour, PaperKey invoiceKey, EditInvoice onEdit)
    : Card(resting), scope(scope), tourId(std::move(tour)), key(std::move(invoiceKey)), editInvoice(std::move(onEdit)) {
    auto *content = new QWidget;
    auto *column = columnIn(content, Space::xs);
    column->setContentsMargins(Space::m, 10, Space::m, Space::xs);
    column->addLayout(makeHeader());
    column->addSpacing(Space::xs);
    column->addWidget(new Divider(Qt::Horizontal));
    column->addLayout(makeButtons());
    face = new AppTapArea(content, {.borderRadius = Radius::large, .hoverColor = QColor(Qt::transparent)});
    columnIn(this)->addWidget(face);
    connect(face, &AppTapArea::clicked, this, [this] { (void)previewInvoice(this->scope, window(), tourId, key); });
    new InteractiveHoverBuilder(this, [this](bool isHovered, bool) { setLook(isHovered ? raised : resting); });

    scope.watch(tourProvider(tourId), this, [this](const AsyncValue<Shared<Tour>> &shown) {
        if (!shown.hasValue()) return;
        if (const auto found = paperIn((*shown.data)->invoices, key)) invoice = found; // else the list lets it go
        if (invoice) hasSameNumber = otherClient(*invoice, **shown.data);
        show();
    });
    scope.watch(dateFormatProvider, this, [this](const DateFormat &) { show(); });
    scope.watch(tourRightsProvider(tourId), this, [this](const TourRights &rights) {
        for (Button *each : QList<Button *>{status, mail, download, edit, trash}) each->setEnabled(!rights.isReadOnly);
    });
}

QLayout *InvoiceCard::makeHeader() {
    number = new Pill({}, {.color = &AppTheme::selectedTab, .background = &primaryTint});
    name = new TextLabel({}, {.weight = 700, .maxLines = 1});
    details = new TextLabel({}, {.role = TextRole::bodySmall, .color = AppColors::subtleText, .maxLines = 1});
    amount = new TextLabel({}, {.weight = 700});
    status = new PaperStatusChip;
    connect(status, &Button::clicked, this, [this] {
        if (invoice) (void)askForPaperStatus(scope, window(), tourId, key, invoice->invoiceNumber);
    });
    auto *who = new QHBoxLayout;
    who->setSpacing(Space::s);
    who->addWidget(number);
    who->addWidget(name, 1);
    auto *what = new QHBoxLayout;
    what->setSpacing(Space::s);
    what->addWidget(amount);
    what->addWidget(details, 1);
    auto *texts = new QVBoxLayout;
    texts->setSpacing(0);
    texts->addLayout(who);
    texts->addLayout(what);
    auto *row = new QHBoxLayout;
    row->setSpacing(Space::m);
    row->addLayout(texts, 1);
    row->addWidget(status, 0, Qt::AlignVCenter);
    return row;
}

QLayout *InvoiceCard::makeButtons() {
    const PaperButtons buttons{scope, tourId, key};
    auto *row = new WrapLayout(nullptr, {Space::xs, 0});
    row->addWidget(mail = buttons.make("Email", AppIcon::mail, &emailInvoice, &AppTheme::selectedTab));
    row->addWidget(download = buttons.make("Download", AppIcon::download, &downloadInvoice));
    row->addWidget(edit = new Button("Edit", paperAction(AppIcon::edit)));
    row->addWidget(trash = buttons.make("Delete", AppIcon::trash, &deleteInvoice, AppColors::errorText));
    connect(edit, &Button::clicked, this, [this] {
        if (invoice) editInvoice(*invoice);
    });
    return row;
}

void InvoiceCard::show() {
    if (!invoice) return;
    number->setText(invoice->invoiceNumber);
    name->setText(invoice->toName);
    const QString told = detailsOf(*invoice, scope.read(dateFormatProvider));
    details->setText(hasSameNumber.isEmpty() ? told : "Same number as " + hasSameNumber + "  •  " + told);
    amount->setText(money(inCents(invoice->totalAmount)));
    status->setStatus(statusOf(*invoice), DocumentKind::invoice);
    mail->setVisible(isKnown(invoice->toEmail));
    setAccessibleName(invoice->invoiceNumber + ", " + invoice->toName);
    face->setAccessibleName("Preview invoice " + invoice->invoiceNumber);
}
