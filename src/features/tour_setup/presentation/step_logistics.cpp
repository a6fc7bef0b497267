#include "features/tour_setup/presentation/step_logistics.h"

#include "core/async/clock.h"
#include "core/providers/api_service_provider.h"
#include "core/services/venue_api.h"
#include "core/theme/measures.h"
#include "core/widgets/pill.h"
#include "core/widgets/text_label.h"
#include "core/widgets/toggle.h"
#include "features/shared/widgets/location_autocomplete_field.h"
#include "features/tour_setup/domain/wizard_places.h"

#include <QKeyEvent>

namespace {

const QString choose = "Choose a city from the list.";

QLayout *makeQuestion(const QString &question, const QString &explanation, Toggle *answer) {
    auto *heading = new QHBoxLayout;
    heading->setSpacing(Space::s);
    heading->addWidget(new TextLabel(question, {.weight = 600}));
    heading->addWidget(new Pill("OPTIONAL"), 0, Qt::AlignVCenter);
    heading->addStretch(1);
    auto *texts = new QVBoxLayout;
    texts->setSpacing(2);
    texts->addLayout(heading);
    texts->addWidget(new TextLabel(explanation, {.role = TextRole::bodySmall, .color = &AppTheme::hint}));
    auto *row = new QHBoxLayout;
    row->setSpacing(Space::m);
    row->addLayout(texts, 1);
    row->addWidget(answer);
    return row;
}

} // namespace

StepLogistics::StepLogistics(const WizardPageSpec &spec)
    : WizardPage(spec, "Does the tour have to begin or end in a certain city? Leave both off to keep the route open.") {
    ask({"Define a specific Start City?", "Ensures the tour begins at this location", "Start City",
         &WizardTourData::defineStartCity, &WizardTourData::startCity});
    column->addSpacing(Space::s);
    ask({"Define a specific End City?", "Ensures the tour finishes at this location", "End City",
         &WizardTourData::defineEndCity, &WizardTourData::endCity});
}

void StepLogistics::ask(const End &end) {
    auto *toggle = new Toggle(end.question);
    toggle->setChecked(data.*end.isDefined);
    column->addLayout(makeQuestion(end.question, end.explanation, toggle));

    auto *field = new LocationAutocompleteField(
        [this](const QString &text) { return search(text); }, scope.read(clockProvider),
        {.label = end.label, .hint = "Search city...", .text = data.*end.city, .icon = AppIcon::place});
    column->addWidget(field);
    field->setVisible(data.*end.isDefined);
    const auto take = [this, city = end.city](const QString &chosen) {
        data.*city = chosen;
        onChanged();
    };
    connect(toggle, &Toggle::toggled, field, [this, field, take, isDefined = end.isDefined](bool on) {
        data.*isDefined = on;
        field->setVisible(on);
        if (on) return field->setFocus(), onChanged();
        field->clear();
        take({});
    });
    connect(field, &LocationAutocompleteField::placeChosen, field, [field, take](const QString &chosen) {
        field->setError({});
        take(chosen);
    });
    connect(field, &TextField::textEdited, field, [field, take] { // what was chosen stands there no longer
        field->setError({});
        take({});
    });
    const City city{field, end.city};
    connect(field, &SuggestionField::suggestionsLeft, field, [this, city] {
        if (!city.field->isAncestorOf(focusWidget()) && isHalfTyped(city)) city.field->setError(choose);
    });
    cities << city;
}

Task<QStringList> StepLogistics::search(QString text) {
    requireConnection();
    co_return sortByFrequency(
        co_await scope.read(apiProvider<VenueApi>)->searchLocations(text, countriesOf(data.locations)));
}

// Enter takes the city that is meant; without a half-typed one it is for the next page.
void StepLogistics::keyPressEvent(QKeyEvent *event) {
    const bool isEnter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    const auto typed = std::ranges::find_if(
        cities, [this](const City &city) { return city.field->isAncestorOf(focusWidget()) && isHalfTyped(city); });
    event->setAccepted(isEnter && typed != cities.end());
    if (event->isAccepted()) (void)takeTyped(*typed);
}

bool StepLogistics::validate() {
    const auto open = std::ranges::find_if(cities, [this](const City &city) { return isHalfTyped(city); });
    if (open == cities.end()) return true;
    open->field->setFocus();
    open->field->offerAgain();
    open->field->setError(choose);
    return false;
}

bool StepLogistics::isHalfTyped(const City &city) const {
    return !city.field->text().trimmed().isEmpty() && (data.*city.chosen).isEmpty();
}

Task<> StepLogistics::takeTyped(City city) {
    const QString typed = city.field->text();
    QStringList offered;
    QString problem = choose;
    try {
        offered = co_await search(typed);
        if (offered.isEmpty()) problem = "There is no city of this name where you will tour.";
    } catch (const std::exception &) {
        problem = "The cities can't be searched now. Check your connection.";
    }
    if (city.field->text() != typed || !isHalfTyped(city)) co_return;
    if (offered.size() == 1) co_return city.field->choose(offered.first());
    city.field->setError(problem);
}
