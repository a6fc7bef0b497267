#include "local_service/handlers.h"

#include "core/values/ids.h"

namespace local_service {

namespace {

GuestAccess *guestOf(Call &call, const QString &id) { return call.state.access(call.user->id, id.toLongLong()); }

JsonObject described(const Account &guest, const GuestAccess &access) {
    JsonObject all{{"id", guest.id},
                   {"email", guest.email},
                   {"name", guest.displayName.toHtmlEscaped()},
                   {"status", access.acceptedAt.isEmpty() ? "pending" : "active"},
                   {"assigned_tours", access.tours},
                   {"invited_at", access.invitedAt},
                   {"accepted_at", access.acceptedAt.isEmpty() ? Json() : Json(access.acceptedAt)},
                   {"tour_permissions", QString::fromUtf8(Json(access.tourRights).toUtf8())}};
    for (const auto &[right, value] : access.rights) all.set(right, value);
    return all;
}

void mailInvitation(State &state, const Account &owner, const Account &guest) {
    Mail mail;
    mail.from = owner.email;
    mail.to = guest.email;
    mail.subject = owner.displayName + " invited you to Velquarin";
    state.invitations << mail;
}

} // namespace

Reply listGuests(Call &call) {
    Json::List guests;
    for (const auto &access : call.state.guests) {
        const auto *guest = call.state.account(access.guest);
        if (access.owner == call.user->id && guest) guests << described(*guest, access);
    }
    return JsonObject{{"success", true}, {"data", guests}};
}

Reply readGuest(Call &call) {
    const qint64 id = call.part(0).toLongLong();
    const auto given = call.state.accessOf(id);
    const bool own = id == call.user->id;
    for (const auto &access : given)
        if (own || access.owner == call.user->id) return described(*call.state.account(id), access);
    return notFound("guest");
}

Reply inviteGuest(Call &call) {
    const Json sent = call.request.json();
    const QString email = sent[u"email"].toString().trimmed();
    if (!email.contains('@')) return refusal(400, "invalid_email", "Please enter a valid email address.");
    const Account owner = *call.user;
    const auto *known = call.state.accountNamed(email);
    if (known && call.state.access(owner.id, known->id))
        return {JsonObject{{"code", "guest_exists"},
                           {"message", "This guest has been invited before."},
                           {"guest_id", known->id}},
                409};

    JsonObject answer{{"success", true}};
    if (!known) {
        const QString password = randomUuid().remove('-').left(12);
        known = &call.state.addAccount({.email = email,
                                        .displayName = sent[u"name"].toString(),
                                        .password = password,
                                        .roles = {"velquarin_guest"},
                                        .settings = {}});
        answer.set("password", password);
    }
    answer.set("guest_id", known->id);
    call.state.guests << GuestAccess{.owner = owner.id,
                                     .guest = known->id,
                                     .tours = {},
                                     .rights = {},
                                     .tourRights = {},
                                     .invitedAt = now(),
                                     .acceptedAt = {}};
    if (sent[u"send_notification"].toBool()) mailInvitation(call.state, owner, *known);
    return {answer, 201};
}

Reply sendInvitation(Call &call) {
    const auto *access = guestOf(call, call.part(0));
    if (!access) return notFound("guest");
    mailInvitation(call.state, *call.user, *call.state.account(access->guest));
    return JsonObject{{"success", true}};
}

Reply storeGuestPermissions(Call &call) {
    auto *access = guestOf(call, call.part(0));
    if (!access) return notFound("guest");
    JsonObject rights = call.request.json().map();
    const auto tourRights = Json::parse(rights[u"tour_permissions"].toString());
    if (!tourRights || !tourRights->isMap())
        return refusal(400, "invalid_permissions", "tour_permissions must be a JSON text.");
    rights.remove(u"tour_permissions");
    access->rights = rights;
    access->tourRights = tourRights->map();
    return JsonObject{{"success", true}};
}

Reply revokeGuest(Call &call) {
    const auto *access = guestOf(call, call.part(0));
    if (!access) return notFound("guest");
    const qint64 owner = access->owner, guest = access->guest;
    call.state.guests.removeIf([=](const GuestAccess &other) { return other.owner == owner && other.guest == guest; });
    return JsonObject{{"success", true}};
}

Reply assignTour(Call &call) {
    auto *access = guestOf(call, call.request.json()[u"guest_user_id"].text());
    if (!access) return notFound("guest");
    const auto *tour = call.state.tour(call.part(0));
    if (!tour || tour->owner != call.user->id) return notFound("tour");
    if (!access->tours.contains(tour->id)) access->tours << tour->id;
    return JsonObject{{"success", true}};
}

Reply unassignTour(Call &call) {
    auto *access = guestOf(call, call.part(1));
    if (!access) return notFound("guest");
    access->tours.removeAll(call.part(0));
    access->tourRights.remove(call.part(0));
    return JsonObject{{"success", true}};
}

} // namespace local_service
