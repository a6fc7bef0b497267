#pragma once
#include "features/tour_setup/presentation/wizard_page.h"

class StepVenueSize : public WizardPage {
public:
    explicit StepVenueSize(const WizardPageSpec &spec);
};
