#include "features/auth/presentation/login_screen.h"

#include "core/widgets/button.h"
#include "core/widgets/text_field.h"
#include "support/locked_key_store.h"
#include "support/scope_fixture.h"
#include "support/screenshot.h"
#include "support/shown.h"

#include <QtTest>
#include <QtWidgets>

using namespace local_service;

namespace {

const QString signInRoute = "POST /wp-json/jwt-auth/v1/token";

class LoginScreenTest : public ScopeFixture {
protected:
    LoginScreenTest() {
        scope.read(authStateProvider);
        EXPECT_TRUE(runUntil([this] { return scope.read(initialAuthCheckCompleted); }));
        screen.resize(1000, 700);
        showActive(screen);
    }
    static void press(Qt::Key key) { QTest::keyClick(QApplication::focusWidget(), key); }
    static void type(const QString &text) { QTest::keyClicks(QApplication::focusWidget(), text); }
    Button *button(const QString &label) { return findShown<Button>(screen, label); }
    QStringList texts() { // that the user reads
        QStringList texts;
        for (auto *label : screen.findChildren<QLabel *>())
            if (label->isVisible()) texts << label->text();
        return texts;
    }

    LoginScreen screen{scope};
    TextField *userName = screen.findChildren<TextField *>()[0], *password = screen.findChildren<TextField *>()[1];
};

TEST_F(LoginScreenTest, SignsInByKeyboardAndOnce) {
    service.fail(signInRoute, {.held = true, .times = 1});
    type("  " + ownerEmail + " ");
    press(Qt::Key_Return);
    type(" on-the-road ");
    press(Qt::Key_Return);
    press(Qt::Key_Return);
    ASSERT_TRUE(runUntil([this] { return service.held() == 1; }));
    runPending();
    EXPECT_TRUE(button("Sign In")->isBusy());
    press(Qt::Key_Return);
    service.release();
    ASSERT_TRUE(runUntil([this] { return !scope.read(authStateProvider).isLoading(); }));
    ASSERT_EQ(service.requests(signInRoute).size(), 1);
    EXPECT_EQ(service.requests(signInRoute)[0].json(),
              Json(JsonObject{{"username", ownerEmail}, {"password", " on-the-road "}}));
    runPending();
    EXPECT_FALSE(button("Sign In")->isBusy());
}

TEST_F(LoginScreenTest, ARefusalKeepsTheNameAndTellsWhy) {
    const QString reason = "The password you entered is incorrect. Please try again.";
    type(ownerEmail);
    press(Qt::Key_Tab);
    type("wrong");
    button("Sign In")->click();
    ASSERT_TRUE(runUntil([&] { return texts().contains(reason); }));
    EXPECT_EQ(userName->text(), ownerEmail);
    EXPECT_EQ(password->text(), "");
    EXPECT_EQ(texts().count(reason), 2) << "beside the fields and as a toast";
    screenshot("login-refused", screen, {{1600, 1000}, {1000, 700}, {400, 800}});
    type("o");
    EXPECT_EQ(texts().count(reason), 1);
    EXPECT_EQ(password->text(), "o");
}

TEST_F(LoginScreenTest, EmptyFieldsAreNotSent) {
    button("Sign In")->click();
    EXPECT_TRUE(texts().contains("Please enter a username or email"));
    EXPECT_TRUE(texts().contains("Please enter your password"));
    screenshot("login-empty", screen, {{1000, 700}});
    type(ownerEmail);
    press(Qt::Key_Return);
    type("   ");
    press(Qt::Key_Return);
    EXPECT_FALSE(texts().contains("Please enter a username or email"));
    EXPECT_TRUE(texts().contains("Please enter your password"));
    EXPECT_FALSE(scope.read(authStateProvider).isLoading());
}

TEST_F(LoginScreenTest, LinksLeadToTheWebSite) {
    button("Lost your Password?")->click();
    button("Create an account")->click();
    EXPECT_EQ(machine.opener->links,
              QList({QUrl(service.address() + "/my-account/lost-password"), QUrl(service.address() + "/op/opt-in/")}));
}

TEST_F(LoginScreenTest, TellsThatNoSessionCanBeKept) {
    const auto isTold = [this] { return texts().filter("no key store").size() == 1; };
    EXPECT_FALSE(isTold());
    scope.write(sessionEndsWithThisRunProvider, true);
    runPending();
    EXPECT_TRUE(isTold());
    screenshot("login-not-kept", screen, {{1000, 700}, {400, 800}});
}

TEST_F(LoginScreenTest, TellsThatTheSessionIsInALockedKeyStore) {
    signIn(ownerEmail);
    Scope next; // after a restart
    next.provide(preferencesProvider, std::shared_ptr<KeyValueStore>(machine.preferences));
    next.provide(secretStoreProvider, std::shared_ptr<SecretStore>(std::make_shared<LockedKeyStore>(*machine.secrets)));
    next.read(authStateProvider);
    ASSERT_TRUE(runUntil([&next] { return next.read(initialAuthCheckCompleted); }));
    LoginScreen again(next);
    showActive(again);
    const auto tells = [](const QLabel &label) { return label.text().contains("unlock it"); };
    EXPECT_TRUE(findShown<QLabel>(again, tells));
    EXPECT_FALSE(findShown<QLabel>(screen, tells));
    screenshot("login-locked", again, {{1000, 700}, {400, 800}});
}

} // namespace
