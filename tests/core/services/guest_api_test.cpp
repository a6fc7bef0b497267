#include "core/services/guest_api.h"

#include "core/errors/api_exception.h"
#include "features/guests/domain/guest.h"
#include "support/api_fixture.h"

using local_service::Fault;

namespace {

class GuestApiTest : public ApiFixture {
protected:
    GuestApi guests{api};
    int guestsFor(const Json &answer) {
        service.fail("GET guests", {.status = 200, .body = answer});
        return int(resultOf(guests.getGuests()).size());
    }
};

TEST_F(GuestApiTest, ListsTheGuestsInEveryFormOfAnswer) {
    const Json list = Json::List{JsonObject{{"id", 3}, {"name", "Ada"}}, "odd", JsonObject{{"id", "4"}}};
    EXPECT_EQ(guestsFor(list), 2);
    EXPECT_EQ(guestsFor(JsonObject{{"data", list}}), 2);
    EXPECT_EQ(guestsFor(JsonObject{{"data", JsonObject()}, {"guests", list}}), 2);
    EXPECT_EQ(guestsFor(""), 0);
    EXPECT_EQ(lastRequest("GET guests").target,
              "/wp-json/velquarin/v1/guests?_t=" + QByteArray::number(clock->instant().milliseconds()));
}

// The access of a guest who has vanished from the list still stands.
TEST_F(GuestApiTest, AListThatCouldNotBeReadIsAFailure) {
    for (const Fault &fault :
         {Fault{.status = 500}, Fault{.noJson = true}, Fault{.status = 200, .body = JsonObject{{"success", false}}},
          Fault{.status = 200, .body = JsonObject{{"data", 5}}}}) {
        service.fail("GET guests", fault);
        EXPECT_ANY_THROW(resultOf(guests.getGuests()));
    }
}

TEST_F(GuestApiTest, AnInvitationArrivesOnceAndGivesTheNewGuest) {
    const auto invited = resultOf(guests.addGuest("ada@example.org", "Ada \"Crew\""));
    EXPECT_FALSE(invited[u"password"].toString().isEmpty());
    EXPECT_EQ(lastRequest("POST guests/invite").body,
              R"({"email":"ada@example.org","name":"Ada \"Crew\"","send_notification":true})");

    // Known already: the refusal names the guest.
    EXPECT_EQ(resultOf(guests.addGuest("ada@example.org", "Ada"))[u"guest_id"], invited[u"guest_id"]);

    service.fail("POST guests/invite", {.status = 200, .body = "OK"});
    EXPECT_THROW(resultOf(guests.addGuest("ada@example.org", "Ada")), ApiException) << "without a password to show";
    service.fail("POST guests/invite", {.status = 400});
    EXPECT_THROW(resultOf(guests.addGuest("ada@example.org", "Ada")), HttpFailure);

    service.forgetRequests();
    service.fail("POST guests/invite", {.delivery = Fault::Reset});
    EXPECT_THROW(resultOf(guests.addGuest("bob@example.org", "Bob")), HttpFailure);
    EXPECT_EQ(service.requests("POST guests/invite").size(), 1);
}

TEST_F(GuestApiTest, PermissionsGoOutInTheFormThatTheServiceReads) {
    Guest guest;
    guest.id = 9;
    guest.isReadOnly = true;
    guest.allowPromote = true;
    guest.allowTourCreation = true;
    GuestTourPermissions onTour;
    onTour.allowPlan = false;
    guest.tourPermissions.set("tour/1", onTour);
    service.fail("POST guests/{}/permissions", {.status = 200, .body = JsonObject()});
    resultOf(guests.updateGuestPermissions(guest));

    const auto request = lastRequest("POST guests/{}/permissions");
    EXPECT_EQ(request.target, "/wp-json/velquarin/v1/guests/9/permissions");
    const Json tours = JsonObject{{"tour/1", onTour.toJson()}};
    const Json body = JsonObject{{"is_read_only", true},
                                 {"tour_permissions", QString::fromUtf8(tours.toUtf8())},
                                 {"allow_financials", false},
                                 {"allow_contracts", false},
                                 {"allow_promote", true},
                                 {"allow_plan", false},
                                 {"allow_venue_management", false},
                                 {"allow_media_management", false},
                                 {"allow_email_templates", false},
                                 {"allow_tour_itinerary", false},
                                 {"allow_tour_creation", true},
                                 {"allow_artist_creation", false}};
    EXPECT_EQ(request.body, body.toUtf8());

    guest.tourPermissions = {};
    resultOf(guests.updateGuestPermissions(guest));
    EXPECT_EQ(lastRequest("POST guests/{}/permissions").json()[u"tour_permissions"], Json("{}"));

    service.fail("POST guests/{}/permissions", {.status = 404});
    try {
        resultOf(guests.updateGuestPermissions(guest));
        FAIL();
    } catch (const ApiException &failure) {
        EXPECT_EQ(failure.message, "Failed to update guest permissions: The server answered with status 404");
    }
}

TEST_F(GuestApiTest, ChangesSayWhenTheyFailed) {
    const auto tour = service.state.tours.first().id;
    const qint64 guest = service.state.accountNamed(local_service::guestEmail)->id;
    const struct {
        const char *route;
        QByteArray target, body;
        std::function<Task<>()> run;
    } cases[] = {
        {"POST guests/{}/send-invitation", "guests/" + QByteArray::number(guest) + "/send-invitation", "",
         [&] { return guests.sendInvitationEmail(guest); }},
        {"POST tours/{}/assign-guest", "tours/" + tour.toUtf8() + "/assign-guest",
         R"({"guest_user_id":)" + QByteArray::number(guest) + "}",
         [&] { return guests.assignTourToGuest(tour, guest); }},
        {"DELETE tours/{}/unassign-guest/{}", "tours/" + tour.toUtf8() + "/unassign-guest/" + QByteArray::number(guest),
         "", [&] { return guests.unassignTourFromGuest(tour, guest); }},
        {"DELETE guests/{}", "guests/" + QByteArray::number(guest), "", [&] { return guests.revokeGuest(guest); }},
    };
    for (const auto &expected : cases) {
        SCOPED_TRACE(expected.route);
        service.fail(expected.route, {.status = 500, .times = 1});
        EXPECT_THROW(resultOf(expected.run()), HttpFailure);
        EXPECT_NO_THROW(resultOf(expected.run()));
        EXPECT_EQ(lastRequest(expected.route).target, "/wp-json/velquarin/v1/" + expected.target);
        EXPECT_EQ(lastRequest(expected.route).body, expected.body);
    }
    EXPECT_EQ(service.state.access(user->id.toLongLong(), guest), nullptr);
}

} // namespace
