#pragma once
#include "features/tour_setup/presentation/wizard_page.h"

class TextField;

class StepVenueInstructions : public WizardPage {
public:
    explicit StepVenueInstructions(const WizardPageSpec &spec);
    QWidget *firstStop() override;

private:
    void applySuggestion(const QString &phrase);

    TextField *const instructions;
};
