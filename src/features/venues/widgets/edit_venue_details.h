#pragma once
#include "core/async/task.h"
#include "core/state/scope.h"
#include "core/values/records.h"

class QWidget;
struct Venue;

// The user corrects how many people a venue holds and where it lies, and sees what else is known of it. It closes when
// his changes are stored.
Task<> editVenueDetails(Scope &scope, QWidget *context, QString tourId, Shared<Venue> venue);
