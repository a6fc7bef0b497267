#pragma once
// A text field for a place that offers place names under it while the user types.
//     auto *address = new LocationAutocompleteField(scope, {.label = "Address"});
#include "features/shared/application/location_lookup.h"
#include "features/shared/widgets/suggestion_field.h"

class Scope;

class LocationAutocompleteField : public SuggestionField {
    Q_OBJECT
public:
    LocationAutocompleteField(Scope &scope, TextFieldSpec spec, QWidget *parent = nullptr);
    LocationAutocompleteField(LocationLookup::Search search, std::shared_ptr<Clock> clock, TextFieldSpec spec,
                              LookupPace pace = {}, QWidget *parent = nullptr);

    void setReadOnly(bool on) override;
    void clear();      // nothing is searched any more, either
    void offerAgain(); // what the text may mean
    // Enter alone takes the place that is meant, and none stays in the field: there the next one can be typed at once.
    void acceptOnlySuggestions() { onlySuggestions = true; }
    Q_SIGNAL void placeChosen(const QString &place);

protected:
    bool takeUnmarked() override;

private:
    void showResult();
    Task<> takeOnceFound(QString typed);

    LocationLookup lookup;
    bool onlySuggestions = false;
    QString awaited; // the text that Enter was pressed behind
    QWidget *const progress;
    TextLabel *const failure;
};
