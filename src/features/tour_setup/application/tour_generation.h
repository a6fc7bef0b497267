#pragma once
// A tour that is made by itself of what the wizard asked for: it is created, venues are found for it and its route is
// planned.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/tour_setup/domain/wizard_tour_data.h"

// Begins it and comes back at once; backgroundTourProvider tells how far it is, also when the wizard is closed.
// False while another one goes on: then nothing has begun.
[[nodiscard]] bool startTourGeneration(Scope &scope, const WizardTourData &answers);

WizardTourData latestAnswers(Scope &scope); // of which the latest one was made

// Stops it and deletes its tour with all that was found, also when it has just ended. Tells when the tour could not be
// deleted, else nothing.
Task<QString> cancelProcessing(Scope &scope);
