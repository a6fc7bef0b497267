#include "features/tours/domain/tour_note.h"

#include "core/values/creation_time.h"
#include "core/values/fields.h"

namespace {

const Fields<TourNote> fields{
    {"id", &TourNote::id, as::text},
    {"title", &TourNote::title, as::text},
    {"content", &TourNote::content, as::text},
    {"createdAt", &TourNote::createdAt, createdAtIn},
};

} // namespace

TourNote TourNote::fromMap(const Json &map) { return fields.read(map); }
JsonObject TourNote::toMap() const { return fields.write(*this); }
