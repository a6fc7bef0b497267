#include "features/venues/widgets/edit_venue_details.h"

#include "core/utils/typed_number.h"
#include "core/widgets/card.h"
#include "core/widgets/divider.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/pill.h"
#include "core/widgets/text_field.h"
#include "core/widgets/text_label.h"
#include "core/widgets/toggle.h"
#include "core/widgets/tool_tip.h"
#include "core/widgets/wrap_layout.h"
#include "features/tours/presentation/tour_controls.h"
#include "features/venues/domain/venue_facts.h"
#include "features/venues/providers/saved_venues_notifier.h"
#include "features/venues/widgets/social_profiles.h"
#include "features/venues/widgets/venue_form.h"
#include "features/work/widgets/kept_input.h"

#include <QBoxLayout>
#include <QValidator>

namespace {

using Close = CustomAppDialog::Closer<bool>;

const QString notFound = "N/A"; // stored for a place that nobody could find

class DigitsOnly : public QValidator { // whatever else is typed or pasted is left out
public:
    using QValidator::QValidator;
    State validate(QString &text, int &cursor) const override {
        const QString before = digitsIn(text.left(cursor));
        text = before + digitsIn(text.mid(cursor));
        cursor = int(before.size());
        return Acceptable;
    }

private:
    static QString digitsIn(const QString &text) {
        return withLatinDigits(text).removeIf([](QChar c) { return c < '0' || c > '9'; });
    }
};

TextField *makeCapacityField(const std::optional<QString> &stored) {
    TextFieldSpec spec{.label = "Capacity"};
    if (const auto number = capacityIn(stored))
        spec.text = QString::number(*number);
    else if (isKnown(stored))
        spec.helper = "Found as \"" + *stored + "\""; // "500-800"
    auto *field = new TextField(spec);
    field->lineEdit()->setValidator(new DigitsOnly(field));
    return field;
}

QWidget *makeDiscoveryData(const Venue &venue) {
    auto *data = new QWidget;
    auto *column = new QVBoxLayout(data);
    column->setSpacing(Space::m);
    column->addWidget(new TextLabel("DISCOVERY DATA", {.role = TextRole::labelSmall}));
    auto *badges = new WrapLayout(nullptr, {6, 6});
    column->addLayout(badges);
    badges->addWidget(new Pill(shownType(venue), {.icon = AppIcon::venue}));
    if (isKnown(venue.minimumAge)) badges->addWidget(new Pill("Age: " + *venue.minimumAge, {.icon = AppIcon::person}));
    if (isKnown(venue.country)) badges->addWidget(new Pill(*venue.country, {.icon = AppIcon::globe}));
    if (const auto profiles = profilesOf(venue); !profiles.isEmpty()) {
        auto *icons = new QHBoxLayout;
        icons->setSpacing(Space::m);
        for (const SocialProfile &profile : profiles) {
            auto *icon = new IconLabel(profile.icon, {.color = &AppTheme::hint, .size = 18});
            setPlainToolTip(icon, profile.address);
            icons->addWidget(icon);
        }
        icons->addStretch();
        column->addLayout(icons);
    }
    if (isKnown(venue.about)) column->addWidget(new TextLabel(*venue.about, {.role = TextRole::bodySmall}));
    return data;
}

class DetailsForm : public QWidget {
public:
    DetailsForm(Scope &scope, QString tourId, Shared<Venue> venue, Close close);

private:
    QWidget *makePlacePanel();
    VenueDetailTexts edits() const;
    Task<> save();

    Scope &scope;
    const QString tourId;
    const Shared<Venue> venue;
    const Close close;
    TextField *const capacity, *const latitude, *const longitude;
    Toggle *const hasNoPlace;
    QString capacityBefore;
    bool speaksOfPlace = false; // else a capacity that is saved says nothing about the place
};

DetailsForm::DetailsForm(Scope &scope, QString tour, Shared<Venue> edited, Close closer)
    : scope(scope),
      tourId(std::move(tour)),
      venue(std::move(edited)),
      close(std::move(closer)),
      capacity(makeCapacityField(venue->capacity)),
      latitude(new TextField({.label = "Latitude", .text = lacksPlace(*venue) ? QString() : *venue->latitude})),
      longitude(new TextField({.label = "Longitude", .text = lacksPlace(*venue) ? QString() : *venue->longitude})),
      hasNoPlace(new Toggle("Location Not Found")),
      capacityBefore(capacity->text()) {
    hasNoPlace->setChecked(lacksPlace(*venue));

    auto *column = new QVBoxLayout(this);
    column->setSpacing(Space::m);
    column->addWidget(new Divider);
    column->addWidget(capacity);
    column->addWidget(makePlacePanel());
    for (TextField *field : {latitude, longitude}) {
        column->addWidget(field);
        field->setVisible(!hasNoPlace->isChecked());
        connect(field, &TextField::textChanged, this, [this, field] {
            speaksOfPlace = true;
            field->setError({});
        });
        connect(hasNoPlace, &Toggle::toggled, field, &QWidget::setHidden);
    }
    connect(hasNoPlace, &Toggle::toggled, this, [this] { speaksOfPlace = true; });
    column->addWidget(new Divider);
    column->addWidget(makeDiscoveryData(*venue));
    column->addSpacing(Space::xs);
    column->addLayout(saveButtons([this] { close(); }, [this] { return save(); }));
    close.holdsInput([this] { return edits() != VenueDetailTexts(); });
    keepInput(scope, close, this, "venue details/" + tourId + '/' + venue->key(),
              {{"Location Not Found", [this] { return hasNoPlace->isChecked(); },
                [this](const Json &on) { hasNoPlace->setChecked(on.toBool()); }},
               capacity,
               latitude,
               longitude});
}

QWidget *DetailsForm::makePlacePanel() {
    auto *panel = new Card({.radius = Radius::control});
    auto *texts = new QVBoxLayout;
    texts->setSpacing(2);
    texts->addWidget(new TextLabel("Location Not Found", {.weight = 600}));
    texts->addWidget(new TextLabel("Toggle off to enter coordinates manually", {.role = TextRole::bodySmall}));
    auto *row = new QHBoxLayout(panel);
    row->setContentsMargins(Space::l, Space::m, Space::l, Space::m);
    row->setSpacing(Space::m);
    row->addLayout(texts, 1);
    row->addWidget(hasNoPlace);
    return panel;
}

VenueDetailTexts DetailsForm::edits() const {
    VenueDetailTexts texts;
    if (capacity->text() != capacityBefore) texts.capacity = capacity->text();
    if (!speaksOfPlace) return texts;
    const QString north = hasNoPlace->isChecked() ? notFound : latitude->text();
    const QString east = hasNoPlace->isChecked() ? notFound : longitude->text();
    if (north == venue->latitude && east == venue->longitude) return texts;
    texts.latitude = north;
    texts.longitude = east;
    return texts;
}

Task<> DetailsForm::save() {
    if (!hasNoPlace->isChecked()) {
        latitude->setError(latitudeProblem(latitude->text()));
        longitude->setError(longitudeProblem(longitude->text()));
        if (!latitudeProblem(latitude->text()).isEmpty()) co_return latitude->setFocus();
        if (!longitudeProblem(longitude->text()).isEmpty()) co_return longitude->setFocus();
    }
    const VenueDetailTexts texts = edits();
    const auto storing = [&] {
        return scope.notifier(savedVenuesProvider(tourId)).updateVenueDetails(venue->key(), texts);
    };
    if (texts == VenueDetailTexts() || co_await tellProblem(this, storing())) close();
}

} // namespace

Task<> editVenueDetails(Scope &scope, QWidget *context, QString tourId, Shared<Venue> venue) {
    co_await CustomAppDialog::show<bool>(
        context, dialogAbout(*venue, "Edit Venue Details", AppIcon::venue),
        [&](const Close &close) { return new DetailsForm(scope, tourId, venue, close); });
}
