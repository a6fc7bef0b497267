#include "features/invoices/widgets/invoice_line_item_editor.h"

#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/text_label.h"
#include "features/invoices/widgets/number_validator.h"
#include "features/shared/widgets/responsive_form_fields.h"
#include "features/tours/domain/invoice.h"

#include <QRegularExpressionValidator>

namespace {

TextField *countField(const QString &label) {
    auto *field = new TextField({.label = label, .required = true});
    const QRegularExpression digits("\\d{0,9}([.,]\\d*)?"); // who types 1.5 is told, and doesn't bill 15
    field->lineEdit()->setValidator(new QRegularExpressionValidator(digits, field));
    return field;
}

TextField *priceField(const QString &label) {
    auto *field = new TextField({.label = label, .required = true});
    field->lineEdit()->setValidator(new NumberValidator(NumberKind::Sum, field, 2));
    return field;
}

// Told when the user has left the field, and no longer when he mends it.
void check(TextField *field, QString (*problem)(const QString &text)) {
    QObject::connect(field, &TextField::editingFinished, field,
                     [field, problem] { field->setError(problem(field->text())); });
    QObject::connect(field, &TextField::textChanged, field, [field, problem](const QString &text) {
        if (problem(text).isEmpty()) field->setError({});
    });
}

QString missingText(const QString &text) { return text.trimmed().isEmpty() ? "Required" : QString(); }
QString problemWithPrice(const QString &text) {
    if (text.trimmed().isEmpty()) return "Required";
    return numberIn(text).value_or(0) > 0 ? QString() : "Must be > 0";
}
QString problemWithCount(const QString &text) {
    bool isWhole = false;
    (void)text.toLongLong(&isWhole);
    return isWhole || text.trimmed().isEmpty() ? problemWithPrice(text) : "Whole numbers only";
}

} // namespace

InvoiceLineItemEditor::InvoiceLineItemEditor(int number, QWidget *parent)
    : Card({.radius = Radius::medium}, parent),
      description(new TextField({.label = "Description", .required = true})),
      quantity(countField("Quantity")),
      unitPrice(priceField("Unit price")) {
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

    check(description, &missingText);
    check(quantity, &problemWithCount);
    check(unitPrice, &problemWithPrice);
    connect(remove, &Button::clicked, this, &InvoiceLineItemEditor::removeRequested);
    connect(description, &TextField::textEdited, this,
            [this](const QString &text) { Q_EMIT changed([text](InvoiceItem &item) { item.description = text; }); });
    connect(quantity, &TextField::textEdited, this, [this](const QString &text) {
        Q_EMIT changed([count = text.toLongLong()](InvoiceItem &item) { item.quantity = count; });
    });
    connect(unitPrice, &TextField::textEdited, this, [this](const QString &text) {
        Q_EMIT changed([price = numberIn(text)](InvoiceItem &item) { item.unitPrice = price; });
    });
}

void InvoiceLineItemEditor::show(const InvoiceItem &item) {
    description->setText(item.description);
    if (quantity->text().toLongLong() != item.quantity) quantity->setText(QString::number(item.quantity));
    unitPrice->setText(shownNumber(item.unitPrice, unitPrice->text()));
}

#include "moc_invoice_line_item_editor.cpp"
