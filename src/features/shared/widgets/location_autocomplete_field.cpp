#include "features/shared/widgets/location_autocomplete_field.h"

#include "core/providers/api_service_provider.h"
#include "core/services/venue_api.h"
#include "core/theme/app_colors.h"
#include "core/widgets/spinner.h"
#include "core/widgets/text_label.h"

#include <QBoxLayout>

LocationAutocompleteField::LocationAutocompleteField(Scope &scope, TextFieldSpec spec, QWidget *parent)
    : LocationAutocompleteField(
          [&scope](QString text) { return scope.read(apiProvider<VenueApi>)->searchLocations(text); },
          scope.read(clockProvider), std::move(spec), {}, parent) {}

LocationAutocompleteField::LocationAutocompleteField(LocationLookup::Search search, std::shared_ptr<Clock> clock,
                                                     TextFieldSpec spec, LookupPace pace, QWidget *parent)
    : SuggestionField(std::move(spec), parent),
      lookup(std::move(search), std::move(clock), pace),
      progress(new QWidget),
      failure(new TextLabel({}, {.color = AppColors::errorText})) {
    auto *inProgress = new QVBoxLayout(progress);
    inProgress->setContentsMargins(0, Space::s, 0, Space::s);
    inProgress->addWidget(new Spinner, 0, Qt::AlignHCenter);
    failure->setContentsMargins(14, Space::s, 14, Space::s); // as the text of the field
    layout()->addWidget(progress);
    layout()->addWidget(failure);
    showResult();

    connect(this, &TextField::textEdited, &lookup, [this](const QString &text) { (void)lookup.textChanged(text); });
    connect(&lookup, &LocationLookup::resultChanged, this, &LocationAutocompleteField::showResult);
    connect(this, &SuggestionField::suggestionsLeft, &lookup, &LocationLookup::close);
    connect(this, &SuggestionField::suggestionChosen, &lookup, [this](const QString &place) {
        lookup.choose(place);
        Q_EMIT placeChosen(place);
    });
}

void LocationAutocompleteField::setReadOnly(bool on) {
    TextField::setReadOnly(on);
    setFill(on ? ThemeColor(AppColors::readOnlyField) : ThemeColor(&AppTheme::inputFill));
    if (on) lookup.close();
}

void LocationAutocompleteField::clear() {
    setText({});
    lookup.close();
}

void LocationAutocompleteField::offerAgain() { (void)lookup.textChanged(text()); }

void LocationAutocompleteField::showResult() {
    const auto &[places, loading, error] = lookup.result();
    offer(places);
    progress->setVisible(loading);
    failure->setText(error);
    failure->setVisible(!error.isEmpty());
}

#include "moc_location_autocomplete_field.cpp"
