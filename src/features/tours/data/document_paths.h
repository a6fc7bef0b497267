#pragma once
// Where the files of a tour's documents lie on this machine.
#include "features/tours/domain/tour.h"

// The tour with the files of its documents in `folder`. Those that were attached or replaced elsewhere are named as in the
// answer, and never like a file that is known here. Only a safe name is taken.
Tour withFilesIn(const QString &folder, const Tour &before, Tour tour, const JsonObject &answer);
