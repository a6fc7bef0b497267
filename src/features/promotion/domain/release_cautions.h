#pragma once
// What may keep the user from mailing a press release. Its text names dates as they were when it was written.
#include "features/tours/domain/press_release.h"
#include "features/tours/domain/tour.h"

QStringList releaseCautions(const SavedPressRelease &release, const Tour &tour);
