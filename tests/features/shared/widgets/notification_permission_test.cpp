#include "features/shared/widgets/notification_permission.h"

#include "core/widgets/button.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "support/scope_fixture.h"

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
        for (auto *button : window.findChildren<Button *>())
            if (button->text() == label && button->isVisible()) button->click();
        if (label.isEmpty()) CustomAppDialog::closeAll(&window);
        resultOf(flow);
    }
    bool isOn() { return scope.read(settingsProvider).value().notificationsEnabled; }
    bool tells(const QString &message) {
        const auto labels = window.findChildren<QLabel *>();
        return std::ranges::any_of(labels, [&](const QLabel *label) { return label->text() == message; });
    }
    QWidget window;
};

TEST_F(NotificationPermissionTest, onlyConsentSwitchesRemindersOn) {
    answer("Continue");
    EXPECT_TRUE(isOn());
    EXPECT_TRUE(tells("Notifications enabled!"));
    answer("");
    EXPECT_FALSE(isOn());
    answer("Continue");
    answer("Cancel");
    EXPECT_FALSE(isOn());
}

} // namespace
