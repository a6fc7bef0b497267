#pragma once
// Where the user says around which venues or places media outlets are to be found.
#include "core/state/scope.h"
#include "core/widgets/card.h"
#include "features/promotion/domain/media_search.h"

class Button;
class LocationAutocompleteField;
template<class T> class MultiSelectDropdown;

class MediaSearchCard : public Card {
public:
    MediaSearchCard(Scope &scope, const QString &tourId, std::function<void(bool isAroundVenues)> onPlaces);

private:
    QWidget *makePlaces();
    QWidget *makeSurroundings();
    QWidget *makeUnits();
    void showTour(const Tour &tour);
    void arrange();
    void search();

    Scope &scope;
    const QString tourId;
    const std::function<void(bool)> onPlaces;
    MediaSearchForm form;
    QHash<QString, QString> labels; // of all venues that were offered, by their keys

    MultiSelectDropdown<QString> *venues;
    LocationAutocompleteField *location;
    Button *find;
};
