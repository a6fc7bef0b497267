#pragma once
#include "core/async/task.h"
#include "features/tour_overview/domain/day_details.h"

class QWidget;

Task<> showDayDetails(QWidget *context, DayDetails day); // nothing can be changed there
