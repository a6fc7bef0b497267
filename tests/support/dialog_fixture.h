#pragma once
// A window in which a signed-in user works with dialogs:
//     signIn(ownerEmail);
//     const auto closed = showArtistManagementDialog(scope, &window);
//     button("Add Artist")->click();
#include "core/widgets/button.h"
#include "core/widgets/text_field.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/workspace_providers.h"
#include "local_service/installation_settings.h"
#include "support/scope_fixture.h"
#include "support/screenshot.h"
#include "support/shown.h"

#include <QtTest>
#include <QtWidgets>

inline const QList<QSize> dialogSizes{{1000, 700}, {400, 700}};

class DialogFixture : public ScopeFixture {
protected:
    DialogFixture() {
        const auto settings = local_service::installationSettings(service.address());
        scope.provide(installationProvider,
                      readInstallation([&settings](const char *name) { return settings.value(name); }));
        runPending(); // the window of the test before is still leaving
        window.resize(dialogSizes.first());
        showActive(window);
    }
    void signInAndSync(const QString &email) {
        scope.read(tourListProvider);
        signIn(email);
        ASSERT_TRUE(
            runUntil([this] { return !scope.read(isInitialSyncingProvider) && !scope.read(isSyncingProvider); }));
    }

    Button *button(const QString &name) const { return findShown<Button>(window, name); }
    QWidget *field(const QString &name) const {
        return findShown<QWidget>(window, [&](const QWidget &each) {
            return each.testAttribute(Qt::WA_InputMethodEnabled) && each.accessibleName() == name;
        });
    }
    bool says(const QString &text) const {
        return findShown<QLabel>(window, [&](const QLabel &each) { return each.text().contains(text); });
    }
    void press(const QString &name) {
        Button *wanted = button(name);
        ASSERT_TRUE(wanted) << "there is no button " << name.toStdString();
        QTest::mouseClick(wanted, Qt::LeftButton);
        runPending();
    }
    void type(const QString &name, const QString &text) { // in place of what is there
        QWidget *wanted = field(name);
        ASSERT_TRUE(wanted) << "there is no field " << name.toStdString();
        wanted->setFocus();
        QTest::keyClick(wanted, Qt::Key_A, Qt::ControlModifier);
        QTest::keyClick(wanted, Qt::Key_Delete);
        QTest::keyClicks(wanted, text);
    }

    QWidget window;
};
