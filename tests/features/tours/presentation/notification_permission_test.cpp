#include "features/tours/presentation/notification_permission.h"

#include "core/widgets/button.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "support/scope_fixture.h"
#include "support/shown.h"

#include <QLabel>

namespace {

class NotificationPermissionTest : public ScopeFixture {
protected:
    NotificationPermissionTest() {
        window.resize(900, 600);
        window.show();
        signIn(local_service::ownerEmail);
        EXPECT_TRUE(runUntil([this] { return scope.read(settingsProvider).hasValue(); }));
    }
    void answer(const QString &label) {
        const auto flow = triggerNotificationPermissionFlow(&window, scope);
        if (label.isEmpty())
            CustomAppDialog::closeAll(&window);
        else
            findShown<Button>(window, label)->click();
        resultOf(flow);
    }
    bool isOn() { return scope.read(settingsProvider).value().notificationsEnabled; }
    QWidget window;
};

TEST_F(NotificationPermissionTest, onlyConsentSwitchesRemindersOn) {
    answer("Continue");
    EXPECT_TRUE(isOn());
    EXPECT_TRUE(findShown<QLabel>(window, "Notifications enabled!"));
    answer("");
    EXPECT_FALSE(isOn());
    answer("Continue");
    answer("Cancel");
    EXPECT_FALSE(isOn());
}

} // namespace
