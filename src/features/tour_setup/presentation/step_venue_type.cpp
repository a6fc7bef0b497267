#include "features/tour_setup/presentation/step_venue_type.h"

#include "core/log/debug_print.h"
#include "core/providers/api_service_provider.h"
#include "core/services/venue_api.h"
#include "core/theme/measures.h"
#include "core/utils/venue_type_categories.h"
#include "core/widgets/button.h"
#include "core/widgets/spinner.h"
#include "core/widgets/text_label.h"
#include "features/tour_setup/domain/wizard_places.h"
#include "features/tour_setup/presentation/check_rows.h"

StepVenueType::StepVenueType(const WizardPageSpec &spec)
    : WizardPage(spec,
                 "Choose the types of venues you want to play at. This helps us filter search results to find the "
                 "most relevant spots for your tour.") {
    (void)loadVenueTypes();
}

Task<> StepVenueType::loadVenueTypes() {
    auto *progress = new Spinner(32);
    progress->setAccessibleName("Loading venue types");
    column->addWidget(progress, 0, Qt::AlignHCenter);
    std::optional<QStringList> types;
    try {
        requireConnection();
        types = co_await typesInChosenCountries();
    } catch (const std::exception &error) {
        debugPrint("[Wizard] No venue types: " + QString::fromUtf8(error.what()));
    }
    delete progress;
    showTypes(types);
    onChanged(); // there is more to choose from
}

void StepVenueType::showTypes(const std::optional<QStringList> &types) {
    if (!types) return showFailure();
    data.venueTypes.removeIf([&types](const QString &type) { return !types->contains(type); }); // of other countries
    if (types->isEmpty()) return column->addWidget(new TextLabel("No venue types found for the selected countries."));
    column->addWidget(new TextLabel("Venue Types", {.weight = 700}));
    column->addWidget(checkRows(*types, data.venueTypes, onChanged));
}

void StepVenueType::showFailure() {
    auto *failure = new QWidget;
    auto *lines = new QVBoxLayout(failure);
    lines->setSpacing(Space::s);
    const QString then = data.venueTypes.isEmpty() ? ": then all types count." : " with those that you have chosen.";
    lines->addWidget(new TextLabel("The venue types could not be loaded. Try again, or go on" + then));
    auto *again = new Button("Try again", {.kind = ButtonKind::outlined, .icon = AppIcon::refresh});
    lines->addWidget(again, 0, Qt::AlignLeft);
    column->addWidget(failure);
    connect(again, &Button::clicked, this, [this, failure] {
        failure->hide();
        failure->deleteLater(); // its button was pressed just now
        (void)loadVenueTypes();
    });
}

Task<QStringList> StepVenueType::typesInChosenCountries() {
    QStringList types;
    for (const QString &type : co_await scope.read(apiProvider<VenueApi>)->fetchVenueTypes(countriesOf(data.locations)))
        types << getStandardizedVenueType(type);
    types.removeAll({});
    types.removeDuplicates();
    types.sort();
    co_return types;
}
