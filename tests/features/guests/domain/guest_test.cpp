#include "features/guests/domain/guest.h"

#include <gtest/gtest.h>

namespace {

Guest guest(const char *json) { return Guest::fromJson(Json::parse(json).value()); }

TEST(Guest, FillsWhatIsMissing) {
    const Guest empty = guest(R"({"id":"abc","accepted_at":null})");
    EXPECT_EQ(empty.id, 0);
    EXPECT_EQ(empty.name, "Guest");
    EXPECT_EQ(empty.status, "active");
    EXPECT_LT(DateTime::now() - empty.invitedAt, std::chrono::minutes(1));
    EXPECT_FALSE(empty.acceptedAt);
    EXPECT_TRUE(empty.allowTourItinerary);
    EXPECT_FALSE(empty.allowTourCreation);
    EXPECT_EQ(guest(R"({"id":"17"})").id, 17);
}

TEST(Guest, IsWrittenAsItWasRead) {
    const char *json =
        R"({"id":3,"email":"a@b.c","name":"Ann","status":"pending","assigned_tours":["tour_2"],)"
        R"("invited_at":"2026-01-02T03:04:05.000Z","accepted_at":null,"is_read_only":true,"tour_permissions":{"tour_2":)"
        R"({"allow_financials":false,"allow_contracts":true,"allow_promote":true,"allow_plan":true,"allow_venue_management":true,)"
        R"("allow_media_management":true,"allow_email_templates":true,"allow_tour_itinerary":true,"is_read_only":true}},)"
        R"("allow_financials":true,"allow_contracts":true,"allow_promote":false,"allow_plan":true,"allow_venue_management":true,)"
        R"("allow_media_management":true,"allow_email_templates":true,"allow_tour_itinerary":true,"allow_tour_creation":true,)"
        R"("allow_artist_creation":false})";
    EXPECT_EQ(Json(guest(json).toJson()).toUtf8(), json);
}

// The forms in which the rights on tour_1 arrive, and what they say of its plan.
TEST(Guest, ReadsTourPermissionsInEveryForm) {
    const struct {
        const char *permissions;
        bool listed;
        std::optional<bool> plan;
    } cases[] = {
        {R"({"tour_1":{"allow_plan":0}})", true, false},
        {R"("{\"tour_1\":{\"allow_plan\":0}}")", true, false},
        {R"({"tour_1":"{\"allow_plan\":0}"})", true, false},
        {R"({"tour_1":{}})", true, {}}, // unset: asked for elsewhere
        {R"({"tour_1":5})", false, {}},
        {R"({"tour_1":"{broken"})", false, {}},
        {R"({"tour_9":{}})", false, {}},
        {R"({})", true, false}, // from here on the guest's own rights hold
        {R"("{}")", true, false},
        {R"("no json")", true, false},
        {"null", true, false},
    };
    for (const auto &[permissions, listed, plan] : cases) {
        const QByteArray json =
            QByteArray(R"({"assigned_tours":["tour_1"],"allow_plan":false,"is_read_only":true,"tour_permissions":)") +
            permissions + "}";
        const Guest read = guest(json);
        const auto *tour = read.tourPermissions.find("tour_1");
        ASSERT_EQ(tour != nullptr, listed) << permissions;
        if (!tour) continue;
        EXPECT_EQ(tour->allowPlan, plan) << permissions;
        EXPECT_FALSE(tour->isReadOnly) << permissions;
    }
}

TEST(GuestTourPermissions, SendUnsetRightsAsGranted) {
    const JsonObject sent = GuestTourPermissions().toJson();
    EXPECT_EQ(sent.size(), 9);
    EXPECT_TRUE(sent[u"allow_plan"].toBool());
    EXPECT_FALSE(sent[u"is_read_only"].toBool(true));
}

TEST(GuestTourPermissions, TakeNoRightBackThatANewerVersionRefused) {
    const Json sent = JsonObject{{"allow_merch", false}, {"allow_plan", true}};
    const JsonObject written = GuestTourPermissions::fromJson(sent).toJson();
    EXPECT_EQ(written[u"allow_merch"], Json(false));
    EXPECT_EQ(written.size(), 10);
}

TEST(PermissionsByTour, KeepTheirOrder) {
    PermissionsByTour permissions;
    for (const char *id : {"b", "a", "b"}) permissions.set(id, {});
    EXPECT_EQ(Json(permissions.write()).map().begin()->key, "b");
    EXPECT_EQ(permissions.size(), 2);
}

} // namespace
