#include "local_service/handlers.h"

namespace local_service {

namespace {

// The account whose settings the request is about: its own, or that of a main account that it works for. Null when it
// may not.
Account *workspace(Call &call) {
    const qint64 named = call.request.query("account_id").toLongLong();
    if (named == 0 || named == call.user->id) return call.user;
    return call.state.access(named, call.user->id) ? call.state.account(named) : nullptr;
}

// An old database refuses all that comes with an emoji, and the web service doesn't notice.
bool isRefusedByDatabase(const Json &sent) {
    const auto isOfFour = [](char byte) { return uchar(byte) >= 0xf0; }; // bytes for one letter
    return std::ranges::any_of(sent.toUtf8(), isOfFour);
}

} // namespace

Reply readSettings(Call &call) {
    const auto *account = workspace(call);
    if (!account) return forbidden();
    JsonObject settings = account->settings;
    if (const auto *access = call.state.access(account->id, call.user->id))
        settings.set("tour_permissions", QString::fromUtf8(Json(access->tourRights).toUtf8()));
    if (settings.isEmpty()) return Json(""); // as of a new account
    return settings;
}

Reply storeSettings(Call &call) {
    const Json sent = call.request.json();
    if (!sent.isMap()) return refusal(400, "invalid_settings", "The settings must be an object.");
    if (!isRefusedByDatabase(sent)) call.user->settings = sent.map();
    return JsonObject{{"success", true}};
}

Reply storeArtists(Call &call) {
    auto *account = workspace(call);
    if (!account) return forbidden();
    const Json sent = call.request.json();
    if (!sent.isList()) return refusal(400, "invalid_artists", "The artists must be a list.");
    if (!isRefusedByDatabase(sent)) account->settings.set("artists", sent);
    return JsonObject{{"success", true}};
}

Reply deleteArtist(Call &call) {
    auto artists = call.user->settings[u"artists"].list();
    const auto removed = artists.removeIf([&](const Json &artist) { return artist[u"id"].text() == call.part(0); });
    if (removed == 0) return notFound("artist");
    call.user->settings.set("artists", artists);
    return JsonObject{{"success", true}};
}

} // namespace local_service
