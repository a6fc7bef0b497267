#include "features/invoices/widgets/invoice_line_item_editor.h"

#include "core/utils/number_format.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/field_check.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/number_field.h"
#include "features/shared/widgets/responsive_form_fields.h"
#include "features/tours/domain/invoice.h"

namespace {

qint64 countIn(const QString &text) { // 0 when it is none
    static const QRegularExpression whole("^\\d{1,9}$");
    const QString digits = withLatinDigits(text.trimmed());
    return whole.match(digits).hasMatch() ? digits.toLongLong() : 0;
}

QString missingText(const QString &text) { return text.trimmed().isEmpty() ? "Required" : QString(); }
QString problemWithCount(const QString &text) { // who types 1.5 is told, and doesn't bill 15
    if (text.trimmed().isEmpty()) return "Required";
    if (countIn(text) > 0) return {};
    return numberIn(text, NumberKind::Rate).value_or(0) > 0 ? "Whole numbers only" : "Must be > 0";
}
QString problemWithPrice(std::optional<double> price) {
    return !price ? "Required" : *price > 0 ? QString() : "Must be > 0";
}

} // namespace

InvoiceLineItemEditor::InvoiceLineItemEditor(int number, QWidget *parent)
    : Card({.radius = Radius::medium}, parent),
      description(new TextField({.label = "Description", .required = true})),
      quantity(new TextField({.label = "Quantity", .required = true})),
      unitPrice(new NumberField(NumberKind::Sum, {.label = "Unit price", .required = true}, &problemWithPrice)) {
    auto *title = new QHBoxLayout;
    title->addWidget(new TextLabel(QString("Item %1").arg(number), {.weight = 600}), 1);
    auto *remove = new IconButton(AppIcon::trash, QString("Remove item %1").arg(number),
                                  {.foreground = AppColors::errorText, .minimumHeight = ButtonHeight::row});
    title->addWidget(remove);
    auto *column = columnIn(this, Space::s);
    column->setContentsMargins(Space::m, Space::s, Space::m, Space::m);
    column->addLayout(title);
    column->addWidget(description);
    column->addWidget(new ResponsiveFormFields({quantity, unitPrice}, {.minFieldWidth = 120, .runSpacing = Space::s}));

    setFocusProxy(description);

    checkWhenLeft(description, &missingText);
    checkWhenLeft(quantity, &problemWithCount);
    connect(remove, &Button::clicked, this, &InvoiceLineItemEditor::removeRequested);
    connect(description, &TextField::textEdited, this,
            [this](const QString &text) { Q_EMIT changed([text](InvoiceItem &item) { item.description = text; }); });
    connect(quantity, &TextField::textEdited, this, [this](const QString &text) {
        Q_EMIT changed([count = countIn(text)](InvoiceItem &item) { item.quantity = count; });
    });
    connect(unitPrice, &TextField::textEdited, this, &InvoiceLineItemEditor::priceTyped);
}

void InvoiceLineItemEditor::show(const InvoiceItem &item, const QString &unreadPrice) {
    description->setText(item.description);
    if (countIn(quantity->text()) != item.quantity) quantity->setText(QString::number(item.quantity));
    unitPrice->show(item.unitPrice ? upToTwoDecimals(*item.unitPrice) : unreadPrice);
}

#include "moc_invoice_line_item_editor.cpp"
