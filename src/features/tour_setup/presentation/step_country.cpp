#include "features/tour_setup/presentation/step_country.h"

#include "core/async/clock.h"
#include "core/providers/api_service_provider.h"
#include "core/services/venue_api.h"
#include "core/theme/measures.h"
#include "core/widgets/card.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/keyed_flow.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/app_tap_area.h"
#include "features/shared/widgets/choice_chip.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/location_autocomplete_field.h"
#include "features/tour_setup/domain/wizard_places.h"
#include "features/tour_setup/presentation/region_selector.h"

#include <QKeyEvent>

using namespace std::chrono_literals;

namespace {

enum class Part { Whole, Regions };

QWidget *makeChoice(AppIcon icon, const QString &title, const QString &subtitle, std::function<void()> choose) {
    auto *card = new Card({.radius = Radius::large});
    auto *row = new QHBoxLayout(card);
    row->setContentsMargins(Space::l, Space::l, Space::l, Space::l);
    row->setSpacing(Space::l);
    row->addWidget(new IconLabel(icon, {.color = &AppTheme::primary}));
    auto *texts = new QVBoxLayout;
    texts->setSpacing(2);
    texts->addWidget(new TextLabel(title, {.weight = 600}));
    texts->addWidget(new TextLabel(subtitle, {.role = TextRole::bodySmall, .color = &AppTheme::hint}));
    row->addLayout(texts, 1);
    auto *choice = new AppTapArea(card, {.borderRadius = Radius::large});
    choice->setAccessibleName(title);
    QObject::connect(choice, &AppTapArea::clicked, choice, choose);
    return choice;
}

Task<std::optional<Part>> askWhichPart(QWidget *context, const QString &country) {
    const AppDialogOptions options{.badge = AppIcon::place, .title = "Refine Location: " + country, .maxWidth = 480};
    return CustomAppDialog::show<Part>(context, options, [&country](auto close) {
        auto *content = new QWidget;
        auto *column = new QVBoxLayout(content);
        column->setSpacing(Space::m);
        column->addWidget(new TextLabel("Do you want to include the entire country or specific regions?"));
        column->addWidget(makeChoice(AppIcon::globe, "Entire Country", "Search all venues in " + country,
                                     [close] { close(Part::Whole); }));
        column->addWidget(makeChoice(AppIcon::map, "Select Specific Regions", "Narrow down to states/provinces",
                                     [close] { close(Part::Regions); }));
        return content;
    });
}

} // namespace

StepCountry::StepCountry(const WizardPageSpec &spec)
    : WizardPage(spec, "Where will you tour? Type a country and press Enter or select from the suggestions."),
      field(new LocationAutocompleteField(
          [this](const QString &text) { return search(text); }, scope.read(clockProvider),
          {.label = "Search and Add Country", .hint = "e.g., United Kingdom", .icon = AppIcon::search}, {1, 400ms})),
      chips(new KeyedFlow([this](const QString &name) { return makeChip(name); })) {
    column->addWidget(field);
    column->addWidget(chips);
    connect(field, &LocationAutocompleteField::placeChosen, this, [this](const QString &picked) { (void)add(picked); });
    connect(field, &TextField::textChanged, this, [this] { field->setError({}); });
    showLocations();
}

Task<QStringList> StepCountry::search(QString text) {
    const QString typed = text.trimmed();
    if (typed == latest.text) co_return latest.offered;
    std::exception_ptr failure;
    QStringList found;
    try {
        requireConnection();
        found = co_await scope.read(apiProvider<VenueApi>)->searchCountries(typed);
    } catch (const std::exception &) {
        failure = std::current_exception();
    }
    const QStringList offered = countriesOffered(typed, found);
    if (failure && offered.isEmpty()) std::rethrow_exception(failure);
    if (!failure) latest = {typed, offered};
    co_return offered;
}

// Enter takes the country that is meant; without a text it is for the next page.
void StepCountry::keyPressEvent(QKeyEvent *event) {
    const bool isEnter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    event->setAccepted(isEnter && !field->text().trimmed().isEmpty());
    if (event->isAccepted() && !isAdding) (void)addTyped();
}

bool StepCountry::validate() {
    if (field->text().trimmed().isEmpty()) return true;
    if (!isAdding) (void)addTypedAndLeave();
    return false;
}

Task<> StepCountry::addTypedAndLeave() {
    co_await addTyped();
    if (field->text().trimmed().isEmpty()) onNext();
}

Task<> StepCountry::addTyped() {
    isAdding = true; // a second Enter before the answer is no second choice
    const QString typed = field->text();
    QString country, problem = "Choose a country from the list.";
    try {
        const QStringList offered = co_await search(typed);
        country = countryMeant(typed.trimmed(), offered);
        if (offered.isEmpty()) problem = "There is no country of this name.";
    } catch (const std::exception &) {
        problem = "The countries can't be searched now. Check your connection.";
    }
    isAdding = false;
    if (field->text() != typed) co_return;
    if (country.isEmpty()) co_return field->setError(problem);
    co_await add(country);
}

Task<> StepCountry::add(QString picked) {
    const QString country = isUnitedStates(picked) ? "United States" : picked;
    const bool isAskedByRegion = isUnitedStates(country); // it is too large to be toured as a whole
    const bool hasRegions = !regionsOf(country).isEmpty();
    if (isAskedByRegion || !hasRegions) field->clear();
    if (!hasRegions) co_return addLocations({{country}});

    const auto part = isAskedByRegion ? Part::Regions : co_await askWhichPart(this, country);
    if (!part) co_return;
    QList<LocationFilter> added;
    if (*part == Part::Whole) {
        added << LocationFilter{country};
    } else {
        const auto regions = co_await selectRegions(this, country);
        if (!regions) co_return;
        for (const QString &region : *regions) added << LocationFilter{country, region};
    }
    field->clear();
    addLocations(added);
}

void StepCountry::addLocations(const QList<LocationFilter> &added) {
    for (const LocationFilter &location : added) data.locations = withLocation(data.locations, location);
    showLocations();
    onChanged();
}

QWidget *StepCountry::makeChip(const QString &name) {
    auto *chip = new ChoiceChip(name);
    chip->addBehind(new RemoveButton("Remove " + name, [this, name] {
        data.locations.removeIf([&name](const LocationFilter &each) { return each.displayName() == name; });
        showLocations();
        onChanged();
    }));
    return chip;
}

void StepCountry::showLocations() {
    QStringList names;
    for (const LocationFilter &location : data.locations) names << location.displayName();
    chips->setKeys(names);
}
