#include "features/invoices/widgets/pricing_row.h"

#include "core/utils/date_format.h"
#include "core/utils/number_format.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/pill.h"
#include "core/widgets/text_label.h"
#include "features/invoices/widgets/number_validator.h"
#include "features/shared/widgets/custom_dropdown.h"
#include "features/shared/widgets/responsive_form_fields.h"
#include "features/tours/presentation/tour_controls.h"
#include "features/tours/presentation/tour_text.h"
#include "features/tours/providers/tour_rights_provider.h"

namespace {

constexpr FormFieldsLayout halves{.minFieldWidth = 280, .spacing = Space::m, .runSpacing = Space::s};

template<class Read, class Write> TourText priceText(const PricedShow &show, Read read, Write write) {
    return {.read = [show, read](const Tour &tour) -> QString {
                const auto day = dayOf(tour, show);
                return day ? read(*day) : QString();
            },
            .write = [show, write](Tour tour, const QString &text) { return write(std::move(tour), show, text); }};
}

QString textOf(const std::optional<double> &number) { return number ? shortestDecimal(*number) : QString(); }

} // namespace

TaxTypeField *makeTaxType(std::function<void(bool)> onChosen, int padding) {
    return new TaxTypeField({.label = "Tax Type",
                             .value = false,
                             .items = {{false, "Tax Exclusive"}, {true, "Tax Inclusive"}},
                             .onChanged = std::move(onChosen),
                             .contentPadding = {12, padding}});
}

TextField *makeNumberField(NumberKind kind) {
    auto *field = kind == NumberKind::Sum ? new TextField({.label = "Amount", .icon = AppIcon::money})
                                          : new TextField({.label = "Tax %"});
    field->lineEdit()->setValidator(new NumberValidator(kind, field));
    return field;
}

PricingRow::PricingRow(Scope &scope, QString tour, PricedShow given, std::function<void(const ShowPrice &)> onCopy)
    : Card({.radius = Radius::large}),
      scope(scope),
      tourId(std::move(tour)),
      show(std::move(given)),
      copy(std::move(onCopy)) {
    auto *column = columnIn(this, Space::xs);
    column->setContentsMargins(Space::m, Space::s, Space::m, Space::m);
    column->addWidget(makeHeader());
    column->addWidget(guarded(scope, tourId, makeFields()));
    scope.watch(tourProvider(tourId), this, [this](const AsyncValue<Shared<Tour>> &tour) {
        const auto day = tour.hasValue() ? dayOf(**tour.data, show) : nullptr;
        if (day) taxType->setValue(day->isTaxInclusive);
        showTotal();
    });
    scope.watch(tourRightsProvider(tourId), this, [this](const auto &) { offerPaste(copied); });
}

QWidget *PricingRow::makeHeader() {
    const QString name = show.venueName.isEmpty() ? "Show Day" : show.venueName;
    auto *title = new QWidget;
    title->setMinimumHeight(scaled(38)); // as the tools beside it
    auto *inTitle = rowIn(title, Space::s);
    inTitle->addWidget(new Pill(DateFormat("MMM d")(DateTime(show.date))));
    inTitle->addWidget(new TextLabel(show.locationName.isEmpty() ? name : name + " (" + show.locationName + ")",
                                     {.weight = 700, .maxLines = 1}),
                       1);

    taxType = makeTaxType([this](bool isInclusive) {
        change([show = show, isInclusive](Tour tour) { return withTaxType(std::move(tour), show, isInclusive); });
    });
    taxType->setFixedWidth(165);
    copyButton = new IconButton(AppIcon::copy, "Copy pricing", {.minimumHeight = ButtonHeight::row});
    pasteButton = new IconButton(AppIcon::paste, "Paste pricing", {.minimumHeight = ButtonHeight::row});
    connect(copyButton, &Button::clicked, this, [this] { copy(typed()); });
    connect(pasteButton, &Button::clicked, this, [this] {
        pasteButton->setFocus(); // what is being typed here is stored before
        change([show = show, price = *copied](Tour tour) { return withPastedPrice(std::move(tour), show, price); });
    });
    auto *tools = new QWidget;
    auto *row = rowIn(tools, Space::xs);
    row->addStretch();
    for (QWidget *each : QWidgetList{taxType, copyButton, pasteButton}) row->addWidget(each);
    return new ResponsiveFormFields({title, tools}, halves);
}

QWidget *PricingRow::makeFields() {
    description = new TextField({.label = "Description", .hint = "Performance Fee..."});
    amount = makeNumberField(NumberKind::Sum);
    tax = makeNumberField(NumberKind::Rate);
    total = new TextField({.label = "Total", .icon = AppIcon::money, .fill = AppColors::readOnlyField});
    total->setReadOnly(true);
    total->lineEdit()->setFocusPolicy(Qt::NoFocus);

    keep(description, {}, priceText(show, &feeText, &withFeeText));
    keep(amount, NumberKind::Sum,
         priceText(
             show, [](const ItineraryItem &day) { return textOf(day.agreedPrice); },
             [](Tour tour, const PricedShow &show, const QString &text) {
                 return withAmount(std::move(tour), show, numberIn(text));
             }));
    keep(tax, NumberKind::Rate,
         priceText(
             show, [](const ItineraryItem &day) { return textOf(day.taxes); },
             [](Tour tour, const PricedShow &show, const QString &text) {
                 return withTaxes(std::move(tour), show, numberIn(text, NumberKind::Rate));
             }));
    // Shows how it was read, for many write 1.250 for more than a thousand.
    connect(amount, &TextField::editingFinished, amount, [this] {
        if (const auto sum = numberIn(amount->text())) amount->setText(shortestDecimal(*sum));
    });
    for (TextField *each : {amount, tax}) connect(each, &TextField::textChanged, this, &PricingRow::showTotal);

    auto *numbers = new QWidget;
    auto *row = rowIn(numbers, Space::s);
    row->addWidget(amount, 5);
    row->addWidget(tax, 3);
    row->addWidget(total, 5);
    return new ResponsiveFormFields({description, numbers}, halves);
}

// What is typed stays as long as it reads the same: "12." doesn't become "12.0" under the cursor.
void PricingRow::keep(TextField *field, NumberKind kind, TourText text) {
    const auto put = [field, kind](const QString &stored) {
        const auto number = numberIn(stored, kind);
        const bool isBeingEmptied = field->text().isEmpty() && field->lineEdit()->hasFocus();
        if (!isBeingEmptied && (!number || number != numberIn(field->text(), kind))) field->setText(stored);
    };
    auto *keeper = new TourTextKeeper(scope, tourId, text, put, field);
    connect(field, &TextField::textEdited, keeper, &TourTextKeeper::typed);
    connect(field, &TextField::editingFinished, keeper, [this, keeper, field, read = text.read] {
        keeper->store();
        const auto tour = scope.read(tourProvider(tourId)).value();
        if (field->text().isEmpty() && tour) field->setText(read(*tour));
    });
}

// ---- what it comes to ----

ShowPrice PricingRow::typed() const {
    return {.price = numberIn(amount->text()),
            .taxes = numberIn(tax->text(), NumberKind::Rate),
            .isTaxInclusive = taxType->value().value_or(false)};
}

void PricingRow::showTotal() {
    const double sum = totalOf(typed());
    total->setText(sum == 0 ? QString() : fixedDecimals(inCents(sum), 2));
}

void PricingRow::change(std::function<Tour(Tour)> change) {
    (void)tellProblem(this, scope.notifier(tourProvider(tourId)).change(std::move(change)));
}

void PricingRow::offerPaste(const std::optional<ShowPrice> &price) {
    copied = price;
    const bool isReadOnly = scope.read(tourRightsProvider(tourId)).isReadOnly;
    taxType->setVisible(!isReadOnly);
    copyButton->setVisible(!isReadOnly);
    pasteButton->setVisible(!isReadOnly && copied);
}
