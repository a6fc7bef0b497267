#pragma once
#include "features/tour_setup/presentation/wizard_page.h"

class TourDatesField;

class StepDates : public WizardPage {
public:
    explicit StepDates(const WizardPageSpec &spec);
    QWidget *firstStop() override;

private:
    TourDatesField *const dates;
};
