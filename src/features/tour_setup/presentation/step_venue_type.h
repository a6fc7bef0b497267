#pragma once
#include "core/async/task.h"
#include "features/tour_setup/presentation/wizard_page.h"

class StepVenueType : public WizardPage {
public:
    explicit StepVenueType(const WizardPageSpec &spec);

private:
    Task<> loadVenueTypes();
    void showTypes(const std::optional<QStringList> &types); // none when they could not be loaded
    void showFailure();
    Task<QStringList> typesInChosenCountries();
};
