#pragma once
// What is asked of others about the venues of a tour: on which of its days they are free, and what they answered.
#include "features/tours/domain/tour.h"

// Why the dates of a tour can't be looked up. Empty when they can.
QString availabilityProblem(const Tour &tour, QDate today);

// Whether a venue answered its show's advance, or its state is another, since then.
bool hasNewAnswers(const Tour &before, const Tour &now);
