#include "features/tours/domain/venue_size.h"

std::optional<VenueSize> VenueSize::fromLabel(const QString &label) {
    for (const VenueSize &size : venueSizes)
        if (label == size.label) return size;
    return {};
}
