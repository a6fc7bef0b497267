#include "features/tour_setup/application/tour_generation.h"

// This version can't find venues by itself yet.
bool startTourGeneration(Scope &, const WizardTourData &) { return false; }
