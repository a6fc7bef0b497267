#pragma once
// One of all the changes that users make to a tour. What it writes is found nowhere else, for it holds the given number;
// but some values are cleared or put back.
#include "features/tours/domain/tour.h"

#include <QRandomGenerator>

Tour editedAtRandom(Tour tour, QRandomGenerator random, int number);
