#pragma once
#include "core/async/task.h"
#include "core/state/scope.h"
#include "core/values/records.h"

class QWidget;
struct Venue;

// The user corrects whom to write to at a saved venue. What he leaves alone stays as it is by then. It closes when his
// changes are stored.
Task<> editVenueContact(Scope &scope, QWidget *context, QString tourId, Shared<Venue> venue);
