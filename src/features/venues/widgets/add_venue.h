#pragma once
#include "core/async/task.h"
#include "core/state/scope.h"

class QWidget;

// The user types a venue that no research has found, or would rather choose one that was found.
enum class VenueAddition { Saved, Choosing };
Task<std::optional<VenueAddition>> addVenue(Scope &scope, QWidget *context, QString tourId);
