#include "features/venues/widgets/city_finder.h"

#include "core/providers/api_service_provider.h"
#include "core/services/venue_api.h"
#include "core/utils/formatters.h"
#include "core/widgets/button.h"
#include "core/widgets/divider.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/keyed_flow.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/choice_chip.h"
#include "features/shared/widgets/location_autocomplete_field.h"
#include "features/tours/presentation/tour_controls.h"
#include "features/tours/providers/tour_rights_provider.h"
#include "features/venues/domain/venue_facts.h"
#include "features/venues/providers/research_choices_notifier.h"
#include "features/venues/providers/venue_research.h"
#include "features/venues/widgets/finder_parts.h"
#include "features/venues/widgets/venue_type_selection.h"

#include <QBoxLayout>

namespace {

QString searchLabel(qsizetype cities, qsizetype pending) {
    if (cities == 0) return "Find Venues";
    if (pending == 0) return "All Cities Searched";
    return "Find Venues in " + counted(pending, "City", "Cities");
}

} // namespace

CityFinder::CityFinder(Scope &scope, const QString &tour, QWidget *parent)
    : QWidget(parent),
      scope(scope),
      tourId(tour),
      cities(new KeyedFlow([this](const QString &city) { return makeChip(city); })),
      noCities(new TextLabel("No cities added yet.", {.color = &AppTheme::hint})),
      limit(new LimitField(scope, tourId,
                           {.label = "Set Venue Limit per City",
                            .toolTip = "Stops collecting for a city once the limit is reached.",
                            .numberLabel = "Limit per City",
                            .numberHint = "e.g., 50",
                            .usual = 500})),
      find(new Button({}, {.icon = AppIcon::search, .minimumHeight = ButtonHeight::main})) {
    auto *targets = new FinderCard("Target Cities");
    targets->add(makeField());
    targets->add(new Divider);
    targets->add(noCities);
    targets->add(cities);
    auto *column = new QVBoxLayout(this);
    column->setSpacing(Space::l);
    column->addWidget(targets);
    column->addWidget(limit);
    column->addWidget(new VenueTypeSelectionSection(scope, tourId));
    column->addWidget(find);

    connect(find, &Button::clicked, this,
            [this] { (void)runCityVenueCollection(this->scope, tourId, {.venueLimitPerCity = limit->limit()}); });
    scope.watch(researchChoicesProvider(tourId), this, [this](const auto &) { refresh(); });
    scope.watch(tourRightsProvider(tourId), this, [this](const auto &) { refresh(); });
}

Task<QStringList> CityFinder::citiesNamed(QString text) {
    co_return sortByFrequency(co_await scope.read(apiProvider<VenueApi>)->searchLocations(text));
}

QWidget *CityFinder::makeField() {
    auto *field = new LocationAutocompleteField(
        [this](const QString &text) { return citiesNamed(text); }, scope.read(clockProvider),
        {.label = "Add City", .hint = "Search for a city...", .icon = AppIcon::place});
    field->acceptOnlySuggestions();
    connect(field, &LocationAutocompleteField::placeChosen, this, [this](const QString &city) {
        (void)tellProblem(this, scope.notifier(researchChoicesProvider(tourId)).addCityToResearchList(city));
    });
    return guarded(scope, tourId, field);
}

QWidget *CityFinder::makeChip(const QString &city) {
    auto *chip = new ChoiceChip(cityOf(city), city);
    auto *searched = new IconLabel(AppIcon::check, {.color = QColor(0xFF10B981), .size = 16});
    searched->setAccessibleName("Searched");
    chip->addBehind(searched);
    auto *removal = new RemoveButton("Remove " + city, [this, city] {
        (void)tellProblem(this, scope.notifier(researchChoicesProvider(tourId)).removeCityFromResearchList(city));
    });
    chip->addBehind(forEditors(scope, tourId, removal));
    scope.watch(researchChoicesProvider(tourId), searched, [searched, city](const ResearchSelection &now) {
        searched->setVisible(now.choices.searchedCities.contains(city));
    });
    return chip;
}

void CityFinder::refresh() {
    const ResearchChoices choices = scope.read(researchChoicesProvider(tourId)).choices;
    const auto pending = std::ranges::count_if(
        choices.cities, [&choices](const QString &city) { return !choices.searchedCities.contains(city); });
    cities->setKeys(choices.cities);
    noCities->setVisible(choices.cities.isEmpty());
    find->setText(searchLabel(choices.cities.size(), pending));
    find->setEnabled(pending > 0 && !scope.read(tourRightsProvider(tourId)).isReadOnly);
}
