#include "features/workspace/presentation/report_issue.h"

#include "core/log/log_service.h"
#include "core/widgets/button.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "support/fake_platform.h"
#include "support/run_loop.h"
#include "support/screenshot.h"
#include "support/shown.h"

#include <QtTest>
#include <QtWidgets>
#include <gtest/gtest.h>

namespace {

class ReportIssueTest : public testing::Test {
protected:
    ReportIssueTest() {
        window.resize(1000, 600);
        showActive(window);
    }
    Button *button(const QString &label) { return findShown<Button>(window, label); }
    bool shows(const QString &text) {
        return findShown<QLabel>(window, [&](const QLabel &label) { return label.text().startsWith(text); });
    }

    Scope scope;
    FakePlatform machine{scope};
    QWidget window;
};

TEST_F(ReportIssueTest, WhatCannotBeSentIsNotLost) {
    AppUser user;
    user.id = "7";
    scope.provide(authStateProvider, AuthState::loaded(user));
    scope.read(logServiceProvider)->log("It began here.");
    const auto reported = reportIssue(scope, &window);
    ASSERT_TRUE(runUntil([this] { return button("Send Report"); }));
    QTest::keyClicks(QApplication::focusWidget(), "It stops.");
    button("Send Report")->click();
    resultOf(reported);
    EXPECT_TRUE(shows("Your report was not sent"));
    screenshot("report-not-sent", window, {{900, 460}, {400, 600}});

    const QStringList logs = QDir(machine.folders.temporary).entryList({"velquarin_logs_*.txt"});
    EXPECT_EQ(logs.size(), 1);
    ASSERT_TRUE(button("Copy Report"));
    button("Copy Report")->click();
    EXPECT_EQ(QGuiApplication::clipboard()->text(),
              "User Issue Report:\n\nIt stops.\n\n----------------------------------------\nUser ID: 7\n"
              "User Email: Unknown\nSystem Logs Attached.\nApp Version: v0.0.110");
}

TEST_F(ReportIssueTest, ADismissedDialogEndsIt) {
    const auto reported = reportIssue(scope, &window);
    ASSERT_TRUE(runUntil([this] { return button("Cancel"); }));
    button("Cancel")->click();
    resultOf(reported);
    EXPECT_FALSE(button("Copy Report"));
}

TEST_F(ReportIssueTest, TellsWhatWentWrong) {
    ASSERT_TRUE(QFile(machine.folders.temporary).open(QIODevice::WriteOnly)); // in the place of the folder
    resultOf(reportIssue(scope, &window));
    EXPECT_TRUE(shows("Error: "));
}

} // namespace
