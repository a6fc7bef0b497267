#include "features/workspace/presentation/guest_toggle_button.h"

#include "core/widgets/button.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/shared/widgets/app_tap_area.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/tours/providers/workspace_providers.h"
#include "support/fake_platform.h"
#include "support/run_loop.h"
#include "support/screenshot.h"

#include <QtWidgets>
#include <gtest/gtest.h>

namespace {

class GuestToggleButtonTest : public testing::Test {
protected:
    GuestToggleButtonTest() {
        AppUser user;
        user.displayName = "Jonas Weber";
        user.email = "jonas@weber-crew.example";
        user.allowTourCreation = true;
        user.mainAccounts = {{.id = "7", .displayName = "Mara Lindqvist", .email = "mara@lindqvist-touring.example"},
                             {.id = "8", .displayName = "Tomás Herrera", .email = "tomas@herrera-music.example"}};
        scope.provide(authStateProvider, AuthState::loaded(user));
        (new QVBoxLayout(&window))->addWidget(button, 0, Qt::AlignTop | Qt::AlignRight);
        window.resize(1000, 700);
        window.show();
    }
    void choose(int account) {
        button->click();
        window.findChildren<AppTapArea *>()[account]->click();
        runPending();
    }

    Scope scope;
    FakePlatform machine{scope};
    QWidget window;
    GuestToggleButton *const button = new GuestToggleButton(scope);
};

} // namespace

TEST_F(GuestToggleButtonTest, SwitchesTheWorkspaceAndClosesTheOpenTour) {
    scope.write(selectedTourIdProvider, "1");
    scope.write(activeTourIdProvider, "1");
    choose(1);
    EXPECT_TRUE(scope.read(viewingGuestToursProvider));
    EXPECT_EQ(scope.read(selectedGuestMainAccountIdProvider), "7");
    EXPECT_EQ(scope.read(selectedTourIdProvider), "");
    EXPECT_EQ(scope.read(activeTourIdProvider), "");
    EXPECT_EQ(button->toolTip(), "Switch to personal account");

    ASSERT_TRUE(runUntil([this] { return button->width() == button->sizeHint().width() && button->width() > 60; }));
    for (const int width : {1000, 400}) {
        window.resize(width, 700);
        button->click();
        screenshot("accounts", window, {window.size()});
        auto *picker = window.findChild<CustomAppDialog *>();
        EXPECT_EQ(picker->findChild<IconButton *>() != nullptr, width == 1000) << "a sheet has no close button";
        picker->dismiss();
        runPending();
    }
    choose(0);
    EXPECT_FALSE(scope.read(viewingGuestToursProvider));
    EXPECT_FALSE(scope.read(selectedGuestMainAccountIdProvider));
    EXPECT_EQ(button->toolTip(), "Switch to guest account");
}
