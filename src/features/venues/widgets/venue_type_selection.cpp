#include "features/venues/widgets/venue_type_selection.h"

#include "core/log/debug_print.h"
#include "core/providers/api_service_provider.h"
#include "core/providers/connectivity_notifier.h"
#include "core/services/venue_api.h"
#include "core/utils/venue_type_categories.h"
#include "core/widgets/divider.h"
#include "core/widgets/keyed_flow.h"
#include "core/widgets/spinner.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/choice_chip.h"
#include "features/tours/presentation/tour_controls.h"
#include "features/tours/providers/tour_rights_provider.h"
#include "features/venues/providers/research_choices_notifier.h"
#include "features/venues/providers/venue_filters_notifier.h"

#include <QBoxLayout>

namespace {

QStringList standardTypesOf(const QStringList &types) {
    QStringList standard;
    for (const QString &type : types) standard << getStandardizedVenueType(type);
    standard.removeAll(QString());
    standard.removeDuplicates();
    std::ranges::sort(standard);
    return standard;
}

TextLabel *hint(const QString &text) {
    return new TextLabel(text, {.role = TextRole::bodySmall, .color = AppColors::subtleText});
}

} // namespace

VenueTypeSelectionSection::VenueTypeSelectionSection(Scope &scope, const QString &tourId, QWidget *parent)
    : Card({.radius = Radius::control}, parent),
      scope(scope),
      tourId(tourId),
      spinner(new Spinner),
      nothing(hint("No venue types found for the selected countries.")),
      adder(new CustomDropdown<QString>({.label = "Add Venue Type",
                                         .onChanged = [this](const QString &type) { choose(type, true); },
                                         .hint = "Select a venue type...",
                                         .contentPadding = {14, 12}})),
      chosen(new QWidget),
      chips(new KeyedFlow([this](const QString &type) { return makeChip(type); })) {
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(Space::l, Space::l, Space::l, Space::l);
    column->setSpacing(Space::m);
    auto *title = new QVBoxLayout;
    title->setSpacing(Space::xs);
    title->addWidget(new TextLabel("Target Venue Types", {.role = TextRole::titleSmall, .weight = 700}));
    title->addWidget(hint("Select the types of venues for your tour."));
    column->addLayout(title);
    column->addWidget(spinner, 0, Qt::AlignCenter);
    column->addWidget(nothing);
    column->addWidget(guarded(scope, tourId, makeChoice()));

    scope.watch(researchChoicesProvider(tourId), this, [this](const ResearchSelection &) { showChoice(); });
    scope.watch(tourRightsProvider(tourId), this, [this](const TourRights &) { showChoice(); });
    scope.watch(venueFiltersProvider(tourId), this, [this](const VenueFilters &filters) {
        if (countries != filters.mainListSelectedCountries) (void)loadVenueTypes(filters.mainListSelectedCountries);
    });
    scope.listen(isOfflineProvider, this, [this](bool, bool isOffline) {
        if (!isOffline && countries && offered.isEmpty()) (void)loadVenueTypes(*countries);
    });
}

QWidget *VenueTypeSelectionSection::makeChoice() {
    auto *list = new QVBoxLayout(chosen);
    list->setSpacing(Space::s);
    list->addWidget(new Divider);
    list->addWidget(hint("Selected Venue Types:"));
    list->addWidget(chips);

    auto *choice = new QWidget;
    auto *column = new QVBoxLayout(choice);
    column->setSpacing(Space::m);
    column->addWidget(adder);
    column->addWidget(chosen);
    return choice;
}

QWidget *VenueTypeSelectionSection::makeChip(const QString &type) {
    auto *chip = new ChoiceChip(type);
    chip->addBehind(
        forEditors(scope, tourId, new RemoveButton("Remove " + type, [this, type] { choose(type, false); })));
    return chip;
}

Task<> VenueTypeSelectionSection::loadVenueTypes(QStringList wanted) {
    const int lookup = ++latestLookup;
    countries = wanted;
    isLoading = true;
    showChoice();
    try {
        const QStringList types = co_await scope.read(apiProvider<VenueApi>)->fetchVenueTypes(wanted);
        if (lookup == latestLookup) offered = standardTypesOf(types);
    } catch (const std::exception &error) {
        debugPrint("[Venues] The types on offer stay as they were: " + QString::fromUtf8(error.what()));
    }
    if (lookup != latestLookup) co_return;
    isLoading = false;
    showChoice();
}

void VenueTypeSelectionSection::choose(const QString &type, bool isChosen) {
    adder->setValue({});
    ResearchChoices choices = scope.read(researchChoicesProvider(tourId)).choices;
    choices.venueTypes.removeAll(type);
    if (isChosen) choices.venueTypes << type;
    (void)tellProblem(this, scope.notifier(researchChoicesProvider(tourId))
                                .updateVenueTypeFilters(choices.venueTypes, choices.includesUnknownTypes));
}

// What is chosen stays in sight and can be removed while a lookup runs: without a connection it has no end.
void VenueTypeSelectionSection::showChoice() {
    const QStringList types = scope.read(researchChoicesProvider(tourId)).choices.venueTypes;
    QList<DropdownItem<QString>> others;
    for (const QString &type : std::as_const(offered))
        if (!types.contains(type)) others << DropdownItem<QString>{type, type};
    spinner->setVisible(isLoading);
    nothing->setVisible(!isLoading && offered.isEmpty());
    adder->setItems(others);
    adder->setVisible(!isLoading && !others.isEmpty());
    chosen->setVisible(!types.isEmpty());
    chips->setKeys(types);
}
