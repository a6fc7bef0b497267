#include "features/promotion/widgets/press_contact_fields.h"

#include "core/widgets/column.h"
#include "core/widgets/field_check.h"
#include "features/promotion/domain/press_contact.h"
#include "features/shared/widgets/location_autocomplete_field.h"
#include "features/shared/widgets/responsive_form_fields.h"
#include "features/tours/presentation/tour_controls.h"
#include "features/tours/presentation/tour_text.h"

namespace {

TourText contactText(std::optional<QString> Tour::*field) {
    return {.read = [field](const Tour &tour) { return (tour.*field).value_or(QString()); },
            .write =
                [field](Tour tour, const QString &text) {
                    tour.*field = text;
                    return tour;
                }};
}

// Judges a text when the user leaves the field, and one that comes from elsewhere at once.
TextField *checked(TextField *field, QString (*problemWith)(const QString &text)) {
    const auto judge = [field, problemWith] {
        field->setError(field->lineEdit()->hasFocus() ? QString() : problemWith(field->text()));
    };
    checkWhenLeft(field, problemWith);
    QObject::connect(field, &TextField::textChanged, field, judge);
    judge();
    return field;
}

QWidget *makeAddress(Scope &scope, const QString &tourId) {
    auto *field = new LocationAutocompleteField(scope, {.label = "Contact Address"});
    const auto show = [field](const QString &stored) {
        field->setText(stored);
        field->setReadOnly(false);
    };
    auto *keeper = new TourTextKeeper(scope, tourId, contactText(&Tour::mediaContactAddress), show, field);
    field->setReadOnly(!keeper->knowsStored());
    QObject::connect(field, &TextField::textEdited, keeper, &TourTextKeeper::typed);
    QObject::connect(field, &TextField::editingFinished, keeper, &TourTextKeeper::store);
    QObject::connect(field, &LocationAutocompleteField::placeChosen, keeper, [keeper](const QString &place) {
        keeper->typed(place);
        keeper->store();
    });
    return field;
}

} // namespace

PressContactFields::PressContactFields(Scope &scope, const QString &tourId, QWidget *parent) : QWidget(parent) {
    const auto make = [&](std::optional<QString> Tour::*text, const TextFieldSpec &spec) {
        return new TourTextField(scope, tourId, contactText(text), spec);
    };
    const QList<QWidget *> fields{
        make(&Tour::mediaContactName, {.label = "Contact Name"}),
        checked(make(&Tour::mediaContactEmail, {.label = "Contact Email"}), &problemWithEmail),
        checked(make(&Tour::mediaContactPhone, {.label = "Contact Phone", .hint = "+1234567890"}), &problemWithPhone),
        make(&Tour::mediaContactWebsite, {.label = "Contact Website"})};
    auto *all = new QWidget;
    auto *inside = columnIn(all, Space::m);
    inside->addWidget(new ResponsiveFormFields(fields, {.runSpacing = Space::m}));
    inside->addWidget(makeAddress(scope, tourId));
    columnIn(this)->addWidget(guarded(scope, tourId, all));
}
