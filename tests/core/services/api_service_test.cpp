#include "core/providers/api_service_provider.h"
#include "support/api_fixture.h"

namespace {

QStringList *logged = nullptr;

class ApiServiceTest : public ApiFixture {};

// A log is sent to the support mailbox.
TEST_F(ApiServiceTest, TheLogTellsNoSecrets) {
    QStringList lines;
    logged = &lines;
    const auto before =
        qInstallMessageHandler([](QtMsgType, const QMessageLogContext &, const QString &line) { *logged << line; });
    service.state.tokens.expire();
    QStringList secrets{user->token, refreshToken};
    resultOf(api->fetchAllUserData());
    secrets << user->token << refreshToken;
    secrets << resultOf(api->addGuest("ada@example.org", "Ada"))[u"password"].toString();
    signIn(local_service::ownerEmail);
    service.state.tokens.expire();
    service.fail("POST /wp-json/custom/v1/refresh", {.status = 400, .body = JsonObject{{"token", "hidden-token"}}});
    resultOf(api->fetchAllUserData());
    qInstallMessageHandler(before);

    const QString log = lines.join('\n');
    EXPECT_TRUE(log.contains("[TokenRefresh] Refresh endpoint responded 400")) << log.toStdString();
    for (const auto &secret : secrets << "hidden-token") EXPECT_FALSE(log.contains(secret)) << secret.toStdString();
}

TEST_F(ApiServiceTest, WithoutAUserRequestsCarryNoToken) {
    user.reset();
    EXPECT_THROW(resultOf(api->checkTourName("x")), HttpFailure);
    EXPECT_EQ(lastRequest("GET tours/check-name").header("Authorization"), "");
}

TEST(ApiServiceProviderTest, ThereIsOneClient) {
    Scope scope;
    scope.provide(installationProvider, Installation{});
    EXPECT_EQ(scope.read(apiServiceProvider), scope.read(apiServiceProvider));
}

} // namespace
