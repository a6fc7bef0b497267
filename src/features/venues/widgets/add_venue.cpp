#include "features/venues/widgets/add_venue.h"

#include "core/utils/validators.h"
#include "core/values/ids.h"
#include "core/widgets/button.h"
#include "core/widgets/divider.h"
#include "core/widgets/text_field.h"
#include "core/widgets/text_label.h"
#include "core/widgets/wrap_layout.h"
#include "features/shared/widgets/confirmation_dialog.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/responsive_form_fields.h"
#include "features/tours/presentation/tour_controls.h"
#include "features/venues/providers/saved_venues_notifier.h"
#include "features/venues/widgets/venue_actions.h"
#include "features/work/widgets/kept_input.h"

#include <QBoxLayout>

namespace {

using Close = CustomAppDialog::Closer<VenueAddition>;

class NewVenueForm : public QWidget {
public:
    NewVenueForm(Scope &scope, QString tourId, Close close);

private:
    TextField *makeField(QString NewVenueTexts::*text, const QString &label, bool isRequired = false);
    QWidget *makeButtons();
    NewVenueTexts texts() const;
    bool isComplete();
    Task<> save();
    Task<> choose();

    Scope &scope;
    const QString tourId, uuid = randomUuid(); // a second try after a failure adds no second venue
    const Close close;
    struct Field {
        QString NewVenueTexts::*text;
        TextField *field;
        QString label;
        bool isRequired;
    };
    QList<Field> fields;
    Button *const cancel, *const add;
};

NewVenueForm::NewVenueForm(Scope &scope, QString tour, Close closer)
    : scope(scope),
      tourId(std::move(tour)),
      close(std::move(closer)),
      cancel(new Button("Cancel", {.kind = ButtonKind::outlined, .minimumHeight = ButtonHeight::bar})),
      add(new Button("Add Venue",
                     {.kind = ButtonKind::filled, .icon = AppIcon::add, .minimumHeight = ButtonHeight::bar})) {
    using Texts = NewVenueTexts;
    const auto pair = [](TextField *left, TextField *right) {
        return new ResponsiveFormFields({left, right}, {.minFieldWidth = 160, .spacing = Space::m});
    };
    auto *column = new QVBoxLayout(this);
    column->setSpacing(Space::m);
    column->addWidget(new Divider);
    column->addWidget(makeField(&Texts::venueName, "Venue Name", true));
    column->addWidget(pair(makeField(&Texts::city, "City", true), makeField(&Texts::country, "Country")));
    column->addWidget(makeField(&Texts::streetAddress, "Street Address"));
    column->addWidget(makeField(&Texts::capacity, "Capacity"));
    column->addSpacing(Space::xs);
    column->addWidget(new Divider);
    column->addWidget(new TextLabel("Contact Details", {.role = TextRole::titleSmall}));
    column->addWidget(pair(makeField(&Texts::contactFirstName, "Contact First Name"),
                           makeField(&Texts::contactLastName, "Contact Last Name")));
    column->addWidget(makeField(&Texts::contactEmail, "Contact Email"));
    column->addWidget(makeField(&Texts::contactPhone, "Contact Phone"));
    column->addWidget(makeField(&Texts::website, "Website"));
    column->addSpacing(Space::xs);
    column->addWidget(makeButtons());
    close.holdsInput([this] { return texts() != NewVenueTexts(); });
    QList<InputPart> parts;
    for (const Field &each : std::as_const(fields)) parts << each.field;
    keepInput(scope, close, this, "new venue/" + tourId, parts);
}

TextField *NewVenueForm::makeField(QString NewVenueTexts::*text, const QString &label, bool isRequired) {
    auto *field = new TextField({.label = label, .required = isRequired});
    connect(field, &TextField::textChanged, field, [field] { field->setError({}); });
    fields << Field{text, field, label, isRequired};
    return field;
}

QWidget *NewVenueForm::makeButtons() {
    auto *choosing = new Button("Select from the list", {.kind = ButtonKind::text});
    add->setDefault(true);
    connect(choosing, &Button::clicked, this, [this] { (void)choose(); });
    connect(cancel, &Button::clicked, this, [this] { close(); });
    connect(add, &Button::clicked, this, [this] { (void)add->busyWhile(save()); });
    auto *buttons = new QWidget;
    auto *row = new WrapLayout(buttons, {Space::m, Space::m}, Qt::AlignRight);
    for (Button *button : {choosing, cancel, add}) row->addWidget(button);
    return buttons;
}

NewVenueTexts NewVenueForm::texts() const {
    NewVenueTexts texts;
    for (const Field &each : fields) texts.*each.text = each.field->text();
    return texts;
}

bool NewVenueForm::isComplete() {
    TextField *wrong = nullptr;
    for (const Field &each : std::as_const(fields)) {
        const QString text = each.field->text().trimmed();
        const QString problem = each.isRequired && text.isEmpty()           ? each.label + " is required"
                                : each.text == &NewVenueTexts::contactEmail ? validateEmail(text)
                                                                            : QString();
        each.field->setError(problem);
        if (!wrong && !problem.isEmpty()) wrong = each.field;
    }
    if (wrong) wrong->setFocus();
    return !wrong;
}

Task<> NewVenueForm::save() {
    const auto venue = shared(venueOf(texts(), uuid));
    if (!isComplete() || !co_await agreeToSaveAgain(scope, this, tourId, venue)) co_return;
    cancel->setEnabled(false); // it is being added
    add->setText("Adding...");
    if (co_await tellProblem(this, scope.notifier(savedVenuesProvider(tourId)).addManualVenue(venue)))
        co_return close(VenueAddition::Saved);
    cancel->setEnabled(true);
    add->setText("Add Venue");
}

Task<> NewVenueForm::choose() {
    if (texts() == NewVenueTexts() || co_await askToDiscard(this)) close(VenueAddition::Choosing);
}

} // namespace

Task<std::optional<VenueAddition>> addVenue(Scope &scope, QWidget *context, QString tourId) {
    const AppDialogOptions options{.badge = AppIcon::place, .title = "Add Venue Manually", .maxWidth = 520};
    return CustomAppDialog::show<VenueAddition>(
        context, options, [&](const Close &close) { return new NewVenueForm(scope, tourId, close); });
}
