#pragma once
// How the web service's answers about one tour are taken.
#include "features/tours/domain/tour.h"

// Some answers hold a tour's header only.
bool isWholeTour(const JsonObject &answer);

// The answer in the local encoding. What it doesn't speak of is as in `otherwise`; where files lie is each machine's
// own affair and left out.
JsonObject toldBy(const JsonObject &answer, const JsonObject &otherwise);

// The tour with the files of its documents in `folder`: new ones are named as in the answer. Only a safe name is taken.
Tour withFilesIn(const QString &folder, const Tour &before, Tour tour, const JsonObject &answer);
