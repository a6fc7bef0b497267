#pragma once
#include "core/async/task.h"
#include "core/state/scope.h"

class QWidget;

Task<> askForFuelPrice(QWidget *context, Scope &scope); // which all estimates are reckoned with from then on
