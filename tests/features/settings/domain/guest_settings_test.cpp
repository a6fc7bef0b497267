#include "features/settings/domain/guest_settings.h"

#include <gtest/gtest.h>

TEST(GuestSettings, AreThoseThatTheMainAccountGranted) {
    const AppSettings own{.dateFormat = "dd/MM/yyyy", .signaturePath = "/home/jonas/signature.png"};
    const JsonObject onTour{{"allow_plan", true}, {"is_read_only", true}};
    const MainAccount account{.id = "7",
                              .permissions = {{"allow_plan", "1"},
                                              {"is_read_only", false},
                                              {"tour_permissions", JsonObject{{"tour_1", onTour}}}}};
    const AppSettings settings = asGuestOf(account, own);
    EXPECT_FALSE(settings.isReadOnlyMode);
    EXPECT_TRUE(settings.allowPlan);
    EXPECT_FALSE(settings.allowGuestFinancials);
    EXPECT_FALSE(settings.allowPromote);
    ASSERT_TRUE(settings.tourPermissions.find("tour_1"));
    EXPECT_TRUE(settings.tourPermissions.find("tour_1")->isReadOnly);
    EXPECT_EQ(settings.dateFormat, own.dateFormat);
    EXPECT_EQ(settings.signaturePath, own.signaturePath) << "it is printed only where he himself has signed";

    const AppSettings unknown = asGuestOf({.id = "7"}, own);
    EXPECT_TRUE(unknown.isReadOnlyMode && unknown.allowGuestFinancials) << "he looks at everything";
}
