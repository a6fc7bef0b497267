#pragma once
#include "core/async/task.h"
#include "features/tour_setup/presentation/wizard_page.h"

class LocationAutocompleteField;

class StepLogistics : public WizardPage {
public:
    explicit StepLogistics(const WizardPageSpec &spec);
    bool validate() override;

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    struct End { // of the tour
        QString question, explanation, label;
        bool WizardTourData::*isDefined;
        QString WizardTourData::*city;
    };
    struct City {
        LocationAutocompleteField *field;
        QString WizardTourData::*chosen; // from the list; empty while it is typed
    };
    void ask(const End &end);
    bool isHalfTyped(const City &city) const;
    Task<> takeTyped(City city);
    Task<QStringList> search(QString text);

    QList<City> cities;
};
