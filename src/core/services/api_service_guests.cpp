#include "core/services/api_service.h"

#include "core/errors/api_exception.h"
#include "core/log/debug_print.h"
#include "features/guests/domain/guest.h"

namespace {

const char *kindOf(const Json &body) {
    return body.isMap() ? "object" : body.isList() ? "list" : body.isNull() ? "none" : "text";
}

// The list itself, or an object that holds it.
Json guestListIn(const Json &body) {
    if (body.isList()) return body;
    return body[u"data"].isList() ? body[u"data"] : body[u"guests"];
}

QList<Guest> readGuests(const Json &list) {
    if (!list.isList())
        debugPrint("[API] getGuests: No guest list found in response data");
    else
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

Json permissionsOf(const Guest &guest) {
    JsonObject body{{"is_read_only", guest.isReadOnly},
                    {"tour_permissions", QString::fromUtf8(Json(guest.tourPermissions.write()).toUtf8())}};
    for (const auto &[key, right] : guestRights<bool>) body.set(key.toString(), guest.*right);
    body.set("allow_tour_creation", guest.allowTourCreation);
    body.set("allow_artist_creation", guest.allowArtistCreation);
    return body;
}

} // namespace

Task<QList<Guest>> ApiService::getGuests() {
    debugPrint("[API] getGuests: Fetching guest list...");
    try {
        const auto answer = co_await send(restRequest("GET", "guests" + query({{"_t", cacheBreaker()}})));
        debugPrint(QString("[API] getGuests: statusCode=%1, dataType=%2").arg(answer.status).arg(kindOf(answer.json)));
        const bool isUsable = answer.json.isList() || (answer.json.isMap() && answer.json[u"success"] != Json(false));
        if (!isUsable) throw ApiException("The web service gave no guest list");
        co_return readGuests(guestListIn(answer.json));
    } catch (const std::exception &failure) {
        logApiError("getGuests", failure);
        throw;
    }
}

Task<JsonObject> ApiService::addGuest(QString email, QString name) {
    debugPrint("[API] addGuest: Inviting guest with email=" + email + ", name=" + name);
    try {
        auto request = restRequest("POST", "guests/invite",
                                   JsonObject{{"email", email}, {"name", name}, {"send_notification", true}});
        request.mustNotArriveTwice = true;
        const auto answer = co_await send(std::move(request));
        debugPrint(QString("[API] addGuest: statusCode=%1").arg(answer.status));
        if (!answer.json.isMap()) debugPrint(QString("[API] addGuest: Unexpected status %1").arg(answer.status));
        co_return answer.json.map();
    } catch (const HttpFailure &failure) {
        debugPrint(QString("[API] addGuest error: %1, statusCode=%2").arg(failure.message()).arg(failure.status()));
        const JsonObject body = failure.json().map();
        if (!body.contains(u"guest_id") && !body.contains(u"user_id")) throw;
        co_return body; // the guest exists all the same
    } catch (const std::exception &failure) {
        logApiError("addGuest", failure);
        throw;
    }
}

Task<> ApiService::sendInvitationEmail(qint64 guestId) {
    debugPrint(QString("[API] sendInvitationEmail for guest %1").arg(guestId));
    auto request = restRequest("POST", "guests/" + QByteArray::number(guestId) + "/send-invitation");
    request.mustNotArriveTwice = true;
    co_await mustBeDone("sendInvitationEmail", std::move(request));
}

Task<> ApiService::updateGuestPermissions(Guest guest) {
    try {
        co_await mustBeDone(
            "updateGuestPermissions",
            restRequest("POST", "guests/" + QByteArray::number(guest.id) + "/permissions", permissionsOf(guest)));
    } catch (const std::exception &failure) {
        throw ApiException("Failed to update guest permissions: " + QString::fromUtf8(failure.what()));
    }
}

Task<> ApiService::revokeGuest(qint64 guestId) {
    co_await mustBeDone("revokeGuest", restRequest("DELETE", "guests/" + QByteArray::number(guestId)));
}

Task<> ApiService::assignTourToGuest(QString tourId, qint64 guestId) {
    co_await mustBeDone("assignTourToGuest", restRequest("POST", "tours/" + segment(tourId) + "/assign-guest",
                                                         JsonObject{{"guest_user_id", guestId}}));
}

Task<> ApiService::unassignTourFromGuest(QString tourId, qint64 guestId) {
    co_await mustBeDone("unassignTourFromGuest", restRequest("DELETE", "tours/" + segment(tourId) + "/unassign-guest/" +
                                                                           QByteArray::number(guestId)));
}
