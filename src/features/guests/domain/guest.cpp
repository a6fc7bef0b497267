#include "features/guests/domain/guest.h"

#include "core/log/debug_print.h"
#include "core/utils/parsers.h"
#include "core/values/fields.h"
#include "shared/domain/app_user.h"

namespace {

Json decoded(const Json &value, const QString &name) {
    if (!value.isText() || value.toString().isEmpty()) return value;
    QString error;
    const auto json = Json::parse(value.toString(), &error);
    if (!json) debugPrint("Error decoding " + name + ": " + error);
    return json.value_or(Json());
}

// A guest without rights of its own on each tour has the same ones on all.
PermissionsByTour tourPermissionsIn(const JsonObject &map) {
    if (auto permissions = PermissionsByTour::read(map[u"tour_permissions"])) return *std::move(permissions);
    GuestTourPermissions everywhere = GuestTourPermissions::fromJson(map);
    everywhere.isReadOnly = false;
    everywhere.others = {};
    PermissionsByTour permissions;
    for (const Json &tourId : map[u"assigned_tours"].list()) permissions.set(tourId.text(), everywhere);
    return permissions;
}

const Fields<Guest> fields{
    {"id", &Guest::id, [](const Json &value) { return value.text().toLongLong(); }},
    {"email", &Guest::email, as::text},
    {"name", &Guest::name, asName},
    {"status", &Guest::status, as::text},
    {"assigned_tours", &Guest::assignedTours, as::anyListOf<as::text>},
    {"invited_at", &Guest::invitedAt, as::date},
    {"accepted_at", &Guest::acceptedAt, as::date},
    {"is_read_only", &Guest::isReadOnly, [](const Json &value) { return AppUser::boolFromDynamic(value, false); }},
    {"tour_permissions", &Guest::tourPermissions, tourPermissionsIn},
};

} // namespace

GuestTourPermissions GuestTourPermissions::fromJson(const Json &map) {
    GuestTourPermissions permissions;
    for (const auto &[key, right] : guestRights<std::optional<bool>>)
        if (!map[key].isNull()) permissions.*right = AppUser::boolFromDynamic(map[key]);
    permissions.isReadOnly = AppUser::boolFromDynamic(map[u"is_read_only"], false);
    permissions.others = map.map();
    for (const auto &[key, right] : guestRights<std::optional<bool>>) permissions.others.remove(key);
    permissions.others.remove(u"is_read_only");
    return permissions;
}

JsonObject GuestTourPermissions::toJson() const {
    JsonObject map = others;
    for (const auto &[key, right] : guestRights<std::optional<bool>>)
        map.set(key.toString(), (this->*right).value_or(true));
    map.set("is_read_only", isReadOnly);
    return map;
}

const GuestTourPermissions *PermissionsByTour::find(const QString &tourId) const {
    const auto entry = std::find_if(begin(), end(), [&](const auto &entry) { return entry.first == tourId; });
    return entry == end() ? nullptr : &entry->second;
}

void PermissionsByTour::set(const QString &tourId, const GuestTourPermissions &permissions) {
    const auto entry = std::find_if(begin(), end(), [&](const auto &entry) { return entry.first == tourId; });
    if (entry == end())
        append({tourId, permissions});
    else
        entry->second = permissions;
}

std::optional<PermissionsByTour> PermissionsByTour::read(const Json &json) {
    const JsonObject tours = decoded(json, "tour_permissions string").map();
    if (tours.isEmpty()) return {};
    PermissionsByTour permissions;
    for (const auto &[tourId, entry] : tours)
        if (const Json rights = decoded(entry, "inner tour_permission for " + tourId); rights.isMap())
            permissions.set(tourId, GuestTourPermissions::fromJson(rights));
    return permissions;
}

JsonObject PermissionsByTour::write() const {
    JsonObject map;
    for (const auto &[tourId, permissions] : *this) map.set(tourId, permissions.toJson());
    return map;
}

Guest Guest::fromJson(const Json &map) {
    debugPrint("[Guest.fromJson] Guest " + map[u"id"].text());
    Guest guest = fields.read(map);
    for (const auto &[key, right] : guestRights<bool>) guest.*right = AppUser::boolFromDynamic(map[key]);
    guest.allowTourCreation = AppUser::boolFromDynamic(map[u"allow_tour_creation"], false);
    guest.allowArtistCreation = AppUser::boolFromDynamic(map[u"allow_artist_creation"], false);
    return guest;
}

JsonObject Guest::toJson() const {
    JsonObject map = fields.write(*this);
    for (const auto &[key, right] : guestRights<bool>) map.set(key.toString(), this->*right);
    map.set("allow_tour_creation", allowTourCreation);
    map.set("allow_artist_creation", allowArtistCreation);
    return map;
}
