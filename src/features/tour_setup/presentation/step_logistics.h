#pragma once
#include "core/async/task.h"
#include "features/tour_setup/presentation/wizard_page.h"

class LocationAutocompleteField;
class TextField;

class StepLogistics : public WizardPage {
public:
    explicit StepLogistics(const WizardPageSpec &spec);

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    struct End { // of the tour
        QString question, explanation, label;
        bool WizardTourData::*isDefined;
        QString WizardTourData::*city;
    };
    void ask(const End &end);
    bool isHalfTyped(const TextField *field, QString WizardTourData::*city) const;
    Task<QStringList> search(QString text);

    QList<std::pair<LocationAutocompleteField *, QString WizardTourData::*>> fields;
};
