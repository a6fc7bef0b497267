#pragma once
// A tour that is made by itself of what the wizard asked for: it is created, venues are found for it and its route is
// planned.
#include "core/state/scope.h"
#include "features/tour_setup/domain/wizard_tour_data.h"

// Begins it and comes back at once; backgroundTourProvider tells how far it is, also when the wizard is closed.
// False when it can't be done: then nothing has begun, and the caller tells the user.
[[nodiscard]] bool startTourGeneration(Scope &scope, const WizardTourData &answers);
