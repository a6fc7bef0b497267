#pragma once
// Keeps the desktop's notices of coming days in step with the itineraries, as long as `context` lives: a show that moves
// is announced on its new day.
#include "core/state/scope.h"

class QObject;

void followItineraries(Scope &scope, QObject *context);
