#include "features/workspace/presentation/narrow_bars.h"

#include "core/widgets/button.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/workspace_providers.h"
#include "support/scope_fixture.h"
#include "support/screenshot.h"

#include <QtTest>
#include <QtWidgets>

namespace {

class SettingsBarTest : public ScopeFixture {
protected:
    void SetUp() override {
        scope.read(tourListProvider);
        signIn(local_service::ownerEmail);
        ASSERT_TRUE(
            runUntil([this] { return !scope.read(isInitialSyncingProvider) && !scope.read(isSyncingProvider); }));
        (new QVBoxLayout(&window))->addWidget(makeSettingsBar(scope), 0, Qt::AlignTop);
        window.resize(400, 800);
        window.show();
        runPending();
    }
    void press(const QString &toolTip) {
        for (auto *button : window.findChildren<IconButton *>())
            if (button->toolTip() == toolTip) QTest::mouseClick(button, Qt::LeftButton);
    }

    QWidget window;
};

TEST_F(SettingsBarTest, SynchronisesOnceAtATime) {
    screenshot("settings-bar", window, {{400, 800}});
    const auto before = service.requests("GET user-data").size();
    press("Sync All Data");
    runPending();
    EXPECT_TRUE(scope.read(isSyncingProvider));
    press("Sync All Data");
    ASSERT_TRUE(runUntil([this] { return !scope.read(isSyncingProvider); }));
    EXPECT_EQ(service.requests("GET user-data").size(), before + 1);
}

TEST_F(SettingsBarTest, IsNoWindowBeforeItHasItsPlace) {
    const std::unique_ptr<QWidget> bar(makeSettingsBar(scope));
    EXPECT_FALSE(bar->isVisible());
}

TEST_F(SettingsBarTest, ADoubleClickAsksForOneReport) {
    press("Report Issue");
    press("Report Issue");
    const auto dialogs = [this] { return window.findChildren<CustomAppDialog *>().size(); };
    ASSERT_TRUE(runUntil([&] { return dialogs() > 0; }));
    runPending();
    EXPECT_EQ(dialogs(), 1);
    screenshot("settings-bar-report", window, {{400, 800}});
}

} // namespace
