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

bool isBelowZero(const QString &text) {
    static const QRegularExpression number("^-[\\d.,]{0,15}$");
    return number.match(text).hasMatch();
}

bool mayBeThousands(const QString &text) { // and becomes 1.250,50
    static const QRegularExpression number("^[1-9]\\d{0,2}\\.\\d{3}$");
    return number.match(text).hasMatch();
}

// Keys that fell away would bill 300 for -300 and 1.25 for 1.250,50. So they stay, and the user is told.
class PriceValidator : public NumberValidator {
public:
    explicit PriceValidator(QObject *parent) : NumberValidator(NumberKind::Sum, parent, 2) {}
    State validate(QString &text, int &cursor) const override {
        const bool isTold = isBelowZero(text) || mayBeThousands(text);
        return isTold ? Acceptable : NumberValidator::validate(text, cursor);
    }
};

TextField *priceField(const QString &label) {
    auto *field = new TextField({.label = label, .required = true});
    field->lineEdit()->setValidator(new PriceValidator(field));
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
    if (mayBeThousands(text)) return "Write " + QString(text).remove('.') + " or " + text.chopped(1);
    return numberIn(text).value_or(0) > 0 ? QString() : "Must be > 0";
}
std::optional<double> priceIn(const QString &text) {
    return problemWithPrice(text).isEmpty() ? numberIn(text) : std::nullopt;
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
        Q_EMIT changed([price = priceIn(text)](InvoiceItem &item) { item.unitPrice = price; });
    });
}

void InvoiceLineItemEditor::show(const InvoiceItem &item) {
    description->setText(item.description);
    if (quantity->text().toLongLong() != item.quantity) quantity->setText(QString::number(item.quantity));
    if (priceIn(unitPrice->text()) != item.unitPrice) unitPrice->setText(shownNumber(item.unitPrice, {}));
}

#include "moc_invoice_line_item_editor.cpp"
