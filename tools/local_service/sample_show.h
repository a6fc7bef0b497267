#pragma once
// The schedule of one confirmed show with all its sheets.
#include "local_service/sample_tours.h"
#include "local_service/venue_directory.h"

namespace local_service {

struct ShowSketch {
    const Act *act;
    const ListedVenue *venue;
    QDate date, today; // the nearer the show, the further its advance
};

JsonObject sampleShow(const ShowSketch &show);

} // namespace local_service
