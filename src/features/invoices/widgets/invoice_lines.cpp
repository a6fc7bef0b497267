#include "features/invoices/widgets/invoice_lines.h"

#include "core/utils/number_format.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/scroll_view.h"
#include "core/widgets/settled_layouts.h"
#include "core/widgets/tab_order.h"
#include "core/widgets/text_label.h"
#include "features/invoices/providers/invoice_tab_notifier.h"
#include "features/invoices/widgets/invoice_line_item_editor.h"
#include "features/shared/widgets/number_field.h"
#include "features/shared/widgets/second_press.h"
#include "features/tours/domain/invoice_sums.h"

#include <QApplication>

namespace {

constexpr TextLook sum{.alignment = Qt::AlignRight | Qt::AlignVCenter};
const TextLook strongSum{.role = TextRole::titleMedium, .weight = 700, .alignment = Qt::AlignRight | Qt::AlignVCenter};

QString rateText(double rate) { return QString::number(rate, 'f', QLocale::FloatingPointShortest); }

} // namespace

InvoiceLines::InvoiceLines(Scope &scope, QString tour)
    : scope(scope),
      tourId(std::move(tour)),
      notice(new TextLabel({}, {.color = AppColors::pendingText})),
      items(new QVBoxLayout),
      taxRate(new NumberField(NumberKind::Rate, {.label = "Tax Rate (%)"})),
      subtotal(new TextLabel({}, sum)),
      tax(new TextLabel({}, sum)),
      total(new TextLabel({}, strongSum)) {
    items->setSpacing(Space::m);
    auto *add = new Button("Add Item", {.kind = ButtonKind::outlined, .icon = AppIcon::add});
    connect(add, &Button::clicked, this, [this] {
        isAdding = true;
        type([](InvoiceDraft draft) {
            draft.areLinesTyped = true;
            draft.details.items << shared(InvoiceItem{.quantity = 1});
            return draft;
        });
    });
    connect(taxRate, &TextField::textEdited, this, [this](const QString &typed) {
        type([&typed](InvoiceDraft draft) { return withTaxRate(std::move(draft), typed); });
    });
    auto *column = columnIn(this, Space::m);
    column->addWidget(new TextLabel("Items", {.weight = 600}));
    column->addWidget(notice);
    column->addLayout(items);
    column->addWidget(add, 0, Qt::AlignLeft);
    column->addWidget(taxRate);
    auto *sums = new QVBoxLayout;
    sums->setSpacing(Space::xs);
    for (TextLabel *each : {subtotal, tax, total}) sums->addWidget(each);
    column->addLayout(sums);
}

void InvoiceLines::type(const std::function<InvoiceDraft(InvoiceDraft)> &edit) {
    scope.notifier(invoiceTabProvider(tourId)).type([&edit](InvoiceDraft &draft) { draft = edit(std::move(draft)); });
}

InvoiceLineItemEditor *InvoiceLines::makeItem(int place) {
    auto *item = new InvoiceLineItemEditor(place + 1);
    connect(item, &InvoiceLineItemEditor::changed, this, [this, place](const std::function<void(InvoiceItem &)> &edit) {
        type([&](InvoiceDraft draft) { return withItem(std::move(draft), place, edit); });
    });
    connect(item, &InvoiceLineItemEditor::priceTyped, this, [this, place](const QString &typed) {
        type([&](InvoiceDraft draft) { return withPrice(std::move(draft), place, typed); });
    });
    connect(item, &InvoiceLineItemEditor::removeRequested, this, [this, place, item] {
        QWidget *pressed = QApplication::focusWidget(); // it is the next item's from now on, and nothing can be undone
        if (pressed && item->isAncestorOf(pressed)) restFocus(pressed, this);
        stopSecondClick();
        type([place](InvoiceDraft draft) { return withoutItem(std::move(draft), place); });
    });
    return item;
}

void InvoiceLines::addEditor() {
    QWidget *before = editors.isEmpty() ? tabStopBefore(this) : lastTabStop(editors.last());
    auto *item = makeItem(int(editors.size()));
    editors << item;
    items->addWidget(item);
    continueTabOrder(before, item);
    if (!std::exchange(isAdding, false)) return;
    item->setVisible(true); // else it takes no focus
    item->setFocus();
    settleLayouts();
    if (auto *page = scrollAreaAround(this)) page->ensureWidgetVisible(item);
}

void InvoiceLines::removeEditor() {
    auto *item = editors.takeLast();
    item->hide();
    item->deleteLater();
}

void InvoiceLines::show(const InvoiceDraft &draft, const QString &told) {
    notice->setText(told);
    notice->setVisible(!told.isEmpty());
    const Invoice &details = draft.details;
    while (editors.size() > details.items.size()) removeEditor();
    while (editors.size() < details.items.size()) addEditor();
    for (qsizetype i = 0; i < editors.size(); ++i) editors[i]->show(*details.items[i], draft.unreadPrices.value(i));
    taxRate->show(details.taxRate ? rateText(*details.taxRate) : draft.unreadTaxRate);

    const InvoiceSums sums = sumsOf(Invoice::fromDetails(details, details.invoiceDate));
    subtotal->setText("Subtotal: " + money(sums.subtotal));
    tax->setText("Tax: " + money(sums.tax));
    total->setText("Total: " + money(sums.total));
}
