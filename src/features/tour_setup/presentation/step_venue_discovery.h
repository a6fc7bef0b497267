#pragma once
#include "core/async/task.h"
#include "features/tour_setup/presentation/wizard_page.h"

class LocationAutocompleteField;
class KeyedFlow;
class TextLabel;

class StepVenueDiscovery : public WizardPage {
public:
    explicit StepVenueDiscovery(const WizardPageSpec &spec);
    bool validate() override;

private:
    QWidget *makeAutomaticTab();
    QWidget *makeCityTab();
    void choose(VenueDiscoveryMode mode);
    void showMode();
    QWidget *makeChip(const QString &city);
    void showCities();
    Task<QStringList> search(QString text);
    void add(const QString &city);

    QWidget *automatic, *byCity;
    LocationAutocompleteField *field;
    TextLabel *noResults, *caption;
    KeyedFlow *chips;
    int searches = 0;
};
