#pragma once
// What the tour setup wizard asks over its pages.
#include "core/async/task.h"

#include <optional>

class QWidget;

Task<bool> askToLeaveWizard(QWidget *context);
Task<bool> askToStartGeneration(QWidget *context);

// Whether venues count of which this isn't known; none when the user gave no answer.
Task<std::optional<bool>> askForUnknownCapacities(QWidget *context);
Task<std::optional<bool>> askForUnknownVenueTypes(QWidget *context);
