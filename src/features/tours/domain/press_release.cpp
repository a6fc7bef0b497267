#include "features/tours/domain/press_release.h"

#include "core/values/creation_time.h"
#include "core/values/fields.h"

namespace {

const Fields<SavedPressRelease> fields{
    {"id", &SavedPressRelease::id, as::truncatedNumber},
    {"title", &SavedPressRelease::title, as::text},
    {"content", &SavedPressRelease::content, as::text},
    {"createdAt", &SavedPressRelease::createdAt, createdAtIn},
    {"issuedStatus", &SavedPressRelease::issuedStatus, as::text},
    {"clientId", &SavedPressRelease::clientId, as::text},
};

} // namespace

SavedPressRelease SavedPressRelease::fromMap(const Json &map) { return fields.read(map); }
JsonObject SavedPressRelease::toMap() const { return fields.write(*this); }
