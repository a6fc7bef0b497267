#include "core/services/guest_api.h"

#include "core/errors/api_exception.h"
#include "core/log/debug_print.h"
#include "features/guests/domain/guest.h"

namespace {

// The list itself, or an object that holds it.
const Json &guestListIn(const Json &answer) {
    if (answer.isList()) return answer;
    return answer[u"data"].isList() ? answer[u"data"] : answer[u"guests"];
}

QList<Guest> readGuests(const Json &answer) {
    if (answer == Json("")) return {}; // there have never been any
    const Json &list = guestListIn(answer);
    if (!list.isList()) {
        debugPrint("[API] getGuests: No guest list found in response data");
        throw ApiException("The web service gave no guest list");
    }
    debugPrint(QString("[API] getGuests: Found %1 guests").arg(list.list().size()));
    QList<Guest> guests;
    for (const auto &entry : list.list()) {
        try {
            guests << Guest::fromJson(entry);
        } catch (const ReadError &error) {
            debugPrint("[API] getGuests: Error parsing guest entry: " + QString::fromUtf8(error.what()));
        }
    }
    return guests;
}

QByteArray guestPath(qint64 guestId) { return "guests/" + QByteArray::number(guestId); }

Json permissionsOf(const Guest &guest) {
    JsonObject body{{"is_read_only", guest.isReadOnly},
                    {"tour_permissions", QString::fromUtf8(Json(guest.tourPermissions.write()).toUtf8())}};
    for (const auto &[key, right] : guestRights<bool>) body.set(key.toString(), guest.*right);
    body.set("allow_tour_creation", guest.allowTourCreation);
    body.set("allow_artist_creation", guest.allowArtistCreation);
    return body;
}

} // namespace

Task<QList<Guest>> GuestApi::getGuests() {
    debugPrint("[API] getGuests: Fetching guest list...");
    return api->ask("getGuests error", withoutWaiting(api->restRequest("GET", "guests" + query({api->cacheBreaker()}))),
                    &readGuests);
}

Task<JsonObject> GuestApi::addGuest(QString email, QString name) {
    debugPrint("[API] addGuest: Inviting guest with email=" + email + ", name=" + name);
    try {
        auto request = withoutWaiting(api->restRequest(
            "POST", "guests/invite", JsonObject{{"email", email}, {"name", name}, {"send_notification", true}}));
        request.mustNotArriveTwice = true;
        const auto answer = co_await api->send(std::move(request));
        debugPrint(QString("[API] addGuest: statusCode=%1").arg(answer.status));
        if (!answer.json.isMap()) throw ApiException("The web service did not say whether the guest was invited");
        co_return answer.json.map();
    } catch (const HttpFailure &failure) {
        debugPrint(QString("[API] addGuest error: %1, statusCode=%2").arg(failure.message()).arg(failure.status()));
        const JsonObject body = failure.json().map();
        if (!body.contains(u"guest_id") && !body.contains(u"user_id")) throw;
        co_return body; // the guest exists all the same
    } catch (const std::exception &failure) {
        ApiService::logApiError("addGuest error", failure);
        throw;
    }
}

Task<> GuestApi::sendInvitationEmail(qint64 guestId) {
    debugPrint(QString("[API] sendInvitationEmail for guest %1").arg(guestId));
    auto request = withoutWaiting(api->restRequest("POST", guestPath(guestId) + "/send-invitation"));
    request.mustNotArriveTwice = true;
    return api->tell("sendInvitationEmail error", std::move(request));
}

Task<> GuestApi::updateGuestPermissions(Guest guest) {
    try {
        co_await api->tell(
            "updateGuestPermissions error",
            withoutWaiting(api->restRequest("POST", guestPath(guest.id) + "/permissions", permissionsOf(guest))));
    } catch (const std::exception &failure) {
        throw ApiException("Failed to update guest permissions: " + QString::fromUtf8(failure.what()));
    }
}

Task<> GuestApi::revokeGuest(qint64 guestId) {
    return api->tell("revokeGuest error", withoutWaiting(api->restRequest("DELETE", guestPath(guestId))));
}

Task<> GuestApi::assignTourToGuest(QString tourId, qint64 guestId) {
    return api->tell("assignTourToGuest error",
                     withoutWaiting(api->restRequest("POST", "tours/" + segment(tourId) + "/assign-guest",
                                                     JsonObject{{"guest_user_id", guestId}})));
}

Task<> GuestApi::unassignTourFromGuest(QString tourId, qint64 guestId) {
    const QByteArray path = "tours/" + segment(tourId) + "/unassign-guest/" + QByteArray::number(guestId);
    return api->tell("unassignTourFromGuest error", withoutWaiting(api->restRequest("DELETE", path)));
}
