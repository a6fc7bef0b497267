#include "features/contracts/widgets/contract_fields.h"

#include "core/async/clock.h"
#include "core/widgets/column.h"
#include "features/shared/widgets/app_date_picker.h"
#include "features/shared/widgets/location_autocomplete_field.h"
#include "features/shared/widgets/number_field.h"
#include "features/shared/widgets/picker_field.h"
#include "features/shared/widgets/responsive_form_fields.h"

namespace {

// "Term (e.g., 3 years)": the example stands in the field while it is empty.
TextFieldSpec specOf(const ContractField &field) {
    const qsizetype example = field.label.indexOf(" (e.g., ");
    const bool hasExample = example > 0 && field.label.endsWith(')');
    return {.label = hasExample ? field.label.left(example) : field.label,
            .hint = hasExample ? field.label.mid(example + 2).chopped(1) : QString(),
            .required = field.required};
}

Task<> pick(Scope &scope, TextField *field, FieldType type, std::function<void(const QString &)> take) {
    const QDate today = scope.read(clockProvider)->now().date();
    QList<QDate> present = datesIn(field->text(), type);
    if (present.isEmpty() && type == FieldType::Date) present = {today};
    const auto days = co_await AppDatePicker::pickDate(field, {.initialDates = present,
                                                               .multiMode = type == FieldType::MultiDate,
                                                               .rangeMode = type == FieldType::DateRange,
                                                               .today = today});
    if (days && !days->isEmpty()) take(textOfDates(*days, type));
}

} // namespace

ContractFields::ContractFields(Scope &scope, const QList<ContractField> &wanted, OnEntered entered, QWidget *parent)
    : QWidget(parent), scope(scope), onEntered(std::move(entered)) {
    auto *column = columnIn(this, Space::m);
    QList<QWidget *> line; // those that may stand side by side
    const auto endLine = [&] {
        if (!line.isEmpty())
            column->addWidget(new ResponsiveFormFields(std::exchange(line, {}), {.runSpacing = Space::m}));
    };
    for (const ContractField &each : wanted) {
        TextField *field = fields[each.key] = makeField(each);
        if (each.type != FieldType::TextArea) {
            line << field;
            continue;
        }
        endLine();
        column->addWidget(field);
    }
    endLine();
}

TextField *ContractFields::makeField(const ContractField &field) {
    TextFieldSpec spec = specOf(field);
    const auto enter = [this, key = field.key](const QString &text) { onEntered(key, text); };
    if (field.type == FieldType::Date || field.type == FieldType::DateRange || field.type == FieldType::MultiDate) {
        spec.hint = field.type == FieldType::Date        ? "Select Date"
                    : field.type == FieldType::DateRange ? "Select Date Range"
                                                         : "Select Dates";
        spec.icon = AppIcon::calendar;
        auto *made = new PickerField(spec);
        const auto take = [made = QPointer<TextField>(made), enter](const QString &text) {
            if (!made) return;
            made->setText(text);
            enter(text);
        };
        connect(made, &PickerField::pressed, this,
                [this, made, take, type = field.type] { (void)pick(scope, made, type, take); });
        return made;
    }
    if (field.type == FieldType::Address) {
        auto *made = new LocationAutocompleteField(scope, spec);
        connect(made, &TextField::textChanged, this, enter); // also when a place was chosen
        return made;
    }
    if (field.type == FieldType::TextArea) spec.lines = 4;
    auto *made = field.type == FieldType::Number ? new NumberField(kindOfNumber(field), spec) : new TextField(spec);
    connect(made, &TextField::textEdited, this, enter);
    return made;
}

void ContractFields::show(const FieldTexts &texts) {
    for (auto field = fields.begin(); field != fields.end(); ++field) field.value()->setText(texts[field.key()]);
}
