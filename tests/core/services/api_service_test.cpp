#include "core/providers/api_service_provider.h"
#include "core/services/guest_api.h"
#include "core/services/settings_api.h"
#include "core/services/tour_api.h"
#include "support/api_fixture.h"

using local_service::Fault;

namespace {

QStringList *logged = nullptr;

class ApiServiceTest : public ApiFixture {
protected:
    TourApi tours{api};
    SettingsApi settings{api};
};

// A log is sent to the support mailbox.
TEST_F(ApiServiceTest, TheLogTellsNoSecrets) {
    QStringList lines;
    logged = &lines;
    const auto before =
        qInstallMessageHandler([](QtMsgType, const QMessageLogContext &, const QString &line) { *logged << line; });
    service.state.tokens.expire();
    QStringList secrets{user->token, refreshToken};
    resultOf(settings.fetchAllUserData());
    secrets << user->token << refreshToken;
    secrets << resultOf(GuestApi(api).addGuest("ada@example.org", "Ada"))[u"password"].toString();
    signIn(local_service::ownerEmail);
    service.state.tokens.expire();
    service.fail("POST /wp-json/custom/v1/refresh", {.status = 400, .body = JsonObject{{"token", "hidden-token"}}});
    EXPECT_THROW(resultOf(settings.fetchAllUserData()), HttpFailure);
    qInstallMessageHandler(before);

    const QString log = lines.join('\n');
    EXPECT_TRUE(log.contains("[TokenRefresh] Refresh endpoint responded 400")) << log.toStdString();
    for (const auto &secret : secrets << "hidden-token") EXPECT_FALSE(log.contains(secret)) << secret.toStdString();
}

TEST_F(ApiServiceTest, WithoutAUserRequestsCarryNoToken) {
    user.reset();
    EXPECT_THROW(resultOf(tours.checkTourName("x")), HttpFailure);
    EXPECT_EQ(lastRequest("GET tours/check-name").header("Authorization"), "");
}

// It comes from a PHP service behind a proxy.
TEST_F(ApiServiceTest, AFailureWithAStatusOfSuccessIsAFailure) {
    const struct {
        Fault fault;
        QString message; // none: it is an answer
        bool mayHaveArrived = true;
    } cases[] = {
        {{.status = 200, .body = JsonObject{{"success", false}, {"message", "Not yours"}}}, "Not yours", false},
        {{.status = 201, .body = JsonObject{{"success", "0"}}}, "The web service refused the request", false},
        {{.noJson = true}, "The web service answered with a page that is meant for a browser"},
        {{.status = 200, .body = JsonObject{{"success", true}}}, {}},
        {{.status = 200, .body = "stored"}, {}},
        {{.status = 204}, {}},
    };
    for (const auto &expected : cases) {
        service.fail("POST route", expected.fault);
        std::optional<HttpFailure> failure;
        try {
            resultOf(api->tell("route error", api->restRequest("POST", "route", JsonObject())));
        } catch (const HttpFailure &thrown) {
            failure = thrown;
        }
        ASSERT_EQ(failure ? failure->message() : QString(), expected.message);
        if (failure) EXPECT_EQ(failure->mayHaveArrived, expected.mayHaveArrived);
    }
}

TEST(ApiServiceProviderTest, ThereIsOneClient) {
    Scope scope;
    scope.provide(installationProvider, Installation{});
    EXPECT_EQ(scope.read(apiServiceProvider), scope.read(apiServiceProvider));
    EXPECT_NE(scope.read(apiProvider<TourApi>), nullptr);
}

} // namespace
