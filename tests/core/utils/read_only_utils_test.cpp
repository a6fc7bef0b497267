#include "core/utils/read_only_utils.h"

#include <gtest/gtest.h>

namespace {

AppSettings settings(bool readOnlyMode, std::optional<bool> readOnlyTour = {}) {
    AppSettings settings;
    settings.isReadOnlyMode = readOnlyMode;
    if (!readOnlyTour) return settings;
    GuestTourPermissions permissions;
    permissions.isReadOnly = *readOnlyTour;
    settings.tourPermissions.set("tour_1", permissions);
    return settings;
}

AppUser guest(bool readOnly) {
    AppUser user;
    user.assignedTours = {"tour_1"};
    user.isReadOnly = readOnly;
    return user;
}

TEST(ReadOnlyForTour, AsksTheGuestThenTheWorkspaceThenTheTour) {
    const struct {
        const char *what;
        std::optional<AppUser> user;
        std::optional<AppSettings> settings;
        bool expected;
    } cases[] = {
        {"nobody signed in", {}, settings(true), false},
        {"an owner's own tour", AppUser(), settings(true, true), false},
        {"a guest that may only look", guest(true), settings(false, false), true},
        {"nobody knows his rights yet", guest(false), {}, true},
        {"the workspace's default", guest(false), settings(true), true},
        {"the tour doesn't loosen the default", guest(false), settings(true, false), true},
        {"the tour alone", guest(false), settings(false, true), true},
        {"nothing forbids it", guest(false), settings(false, false), false},
    };
    for (const auto &[what, user, settings, expected] : cases)
        EXPECT_EQ(isReadOnlyForTour(user, "tour_1", settings), expected) << what;
    EXPECT_FALSE(isReadOnlyForTour(guest(true), "tour_2", settings(true)));
    EXPECT_FALSE(isReadOnlyForTour(guest(true), "", settings(true)));
}

} // namespace
