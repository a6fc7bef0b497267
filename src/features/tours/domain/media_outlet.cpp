#include "features/tours/domain/media_outlet.h"

#include "core/utils/validators.h"
#include "core/values/fields.h"
#include "features/tours/domain/contact_name.h"

namespace {

const Fields<MediaOutlet> fields{
    {"name", &MediaOutlet::name, as::text},
    {"type", &MediaOutlet::type, as::text},
    {"description", &MediaOutlet::description, as::text},
    {"location", &MediaOutlet::location, as::text},
    {{"searchSource", "location"}, &MediaOutlet::searchSource, as::text},
    {{"contactFirstName", "contactName"}, &MediaOutlet::contactFirstName, contactFirstName},
    {"contactLastName", &MediaOutlet::contactLastName, contactLastName},
    {"email", &MediaOutlet::email, as::text},
    {"contactStatus", &MediaOutlet::contactStatus, as::text},
    {"savedToCampaign", &MediaOutlet::savedToCampaign, as::flag},
};

} // namespace

bool MediaOutlet::hasValidEmail() const { return isValidEmail(email.value_or(QString())); }

MediaOutlet MediaOutlet::fromMap(const Json &map) { return fields.read(map); }
JsonObject MediaOutlet::toMap() const { return fields.write(*this); }
