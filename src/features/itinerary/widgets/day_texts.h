#pragma once
// The texts that users write about a day, for the fields that store them: see TourTextField.
#include "features/tours/presentation/tour_text.h"

TourText noteOfDay(qint64 day);
TourText publicDescriptionOfDay(qint64 day);
