#include "local_service/local_service.h"

#include "local_service/sample_accounts.h"

#include <gtest/gtest.h>

using namespace local_service;

namespace {

struct Got {
    int status = 0;
    QByteArray body;
    QNetworkReply::NetworkError error = QNetworkReply::NoError;
    Json json() const { return Json::parse(QByteArrayView(body)).value_or(Json()); }
};

class LocalServiceTest : public testing::Test {
protected:
    void SetUp() override { service.start(); }

    QNetworkReply *begin(const char *method, const QString &path, const Json &body = {}, const QString &token = {}) {
        QNetworkRequest request(QUrl::fromEncoded((service.address() + path).toUtf8()));
        if (!token.isEmpty()) request.setRawHeader("Authorization", "Bearer " + token.toLatin1());
        request.setRawHeader("Content-Type", "application/json");
        return network.sendCustomRequest(request, method, body.isNull() ? QByteArray() : body.toUtf8());
    }
    static Got finish(QNetworkReply *reply) {
        if (!reply->isFinished()) {
            QEventLoop loop;
            QObject::connect(reply, &QNetworkReply::finished, &loop, &QEventLoop::quit);
            loop.exec();
        }
        reply->deleteLater();
        return {reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt(), reply->readAll(), reply->error()};
    }
    Got send(const char *method, const QString &path, const Json &body = {}, const QString &token = {}) {
        return finish(begin(method, path, body, token));
    }
    Json signIn(const QString &email) {
        return send("POST", "/wp-json/jwt-auth/v1/token", JsonObject{{"username", email}, {"password", samplePassword}})
            .json();
    }

    LocalService service;
    QNetworkAccessManager network;
    const QString rest = "/wp-json/velquarin/v1/";
};

TEST_F(LocalServiceTest, KeepsATourForItsOwnerAlone) {
    const QString mara = signIn(ownerEmail)[u"token"].toString(), tomas = signIn(secondOwnerEmail)[u"token"].toString();
    const Json tour = JsonObject{{"id", "tour_5"}, {"name", "Étés & more"}, {"savedVenues", Json::List()}};

    EXPECT_EQ(send("POST", rest + "tours", tour, mara).json()[u"success"], Json(true));
    EXPECT_EQ(send("GET", rest + "tours/tour_5", {}, mara).json()[u"name"], Json("Étés & more"));
    EXPECT_EQ(send("GET", rest + "tours/check-name?name=%C3%A9t%C3%A9s%20%26%20MORE", {}, mara).json()[u"exists"],
              Json(true));
    EXPECT_EQ(send("GET", rest + "tours/tour_5", {}, tomas).status, 403);
    EXPECT_EQ(send("DELETE", rest + "tours/tour_5", {}, tomas).status, 403);
    EXPECT_EQ(send("DELETE", rest + "tours/tour_5", {}, mara).status, 200);
    EXPECT_EQ(send("GET", rest + "tours/tour_5", {}, mara).status, 404);
}

TEST_F(LocalServiceTest, RenewsAnExpiredSessionOnce) {
    const Json session = signIn(ownerEmail);
    service.state.tokens.expire();
    const Got refused = send("GET", rest + "user-data", {}, session[u"token"].toString());
    EXPECT_EQ(refused.status, 403);
    EXPECT_EQ(refused.json()[u"code"], Json("jwt_auth_invalid_token"));

    const Json renewal = JsonObject{{"refresh_token", session[u"refresh_token"]}, {"user_id", "7"}};
    const Got renewed = send("POST", "/wp-json/custom/v1/refresh", renewal);
    EXPECT_EQ(send("GET", rest + "user-data", {}, renewed.json()[u"token"].toString()).status, 200);
    EXPECT_EQ(send("POST", "/wp-json/custom/v1/refresh", renewal).status, 401);
}

TEST_F(LocalServiceTest, ShowsAGuestOnlyTheToursItWasGiven) {
    const Json data = send("GET", rest + "user-data?summary=true", {}, signIn(guestEmail)[u"token"].toString()).json();
    ASSERT_FALSE(data[u"assigned_tours"].list().isEmpty());
    EXPECT_EQ(data[u"tours"].list().size(), data[u"assigned_tours"].list().size());
    for (const auto &tour : data[u"tours"].list()) EXPECT_FALSE(tour.map().contains(u"savedVenues"));
}

TEST_F(LocalServiceTest, RecordsWhatWasSentByteForByte) {
    const QString token = signIn(ownerEmail)[u"token"].toString();
    service.forgetRequests();
    send("DELETE", rest + "tours/tour_5/venues/Blue%20Room%2FBar-Leeds?x=a+b%2Bc%2C", JsonObject{{"a", 1.0}}, token);

    const auto requests = service.requests("DELETE tours/{}/venues/{}");
    ASSERT_EQ(requests.size(), 1);
    EXPECT_EQ(requests[0].target, "/wp-json/velquarin/v1/tours/tour_5/venues/Blue%20Room%2FBar-Leeds?x=a+b%2Bc%2C");
    EXPECT_EQ(requests[0].parts, QStringList({"tour_5", "Blue Room/Bar-Leeds"}));
    EXPECT_EQ(requests[0].body, "{\"a\":1.0}");
    EXPECT_EQ(requests[0].header("content-type"), "application/json");
    EXPECT_EQ(requests[0].query("x"), "a b+c,");
}

TEST_F(LocalServiceTest, TakesLargeBodies) {
    const QString token = signIn(ownerEmail)[u"token"].toString();
    const Json tour = JsonObject{{"id", "tour_6"}, {"notes", QString(5'000'000, u'x')}};
    EXPECT_EQ(send("POST", rest + "tours", tour, token).status, 200);
    EXPECT_EQ(send("GET", rest + "tours/tour_6", {}, token).json()[u"notes"], tour[u"notes"]);
}

TEST_F(LocalServiceTest, FailsAsToldAndAsOftenAsTold) {
    const QString token = signIn(ownerEmail)[u"token"].toString(), settings = rest + "user-settings";
    const auto ask = [&] { return send("GET", settings, {}, token); };

    service.fail("GET user-settings", {.status = 503, .times = 2});
    EXPECT_EQ(ask().status, 503);
    EXPECT_EQ(ask().status, 503);
    EXPECT_EQ(ask().status, 200);

    service.fail("GET user-settings", {.noJson = true, .times = 1});
    EXPECT_TRUE(ask().json().isNull());

    service.fail("GET user-settings", {.delivery = Fault::Half, .times = 1});
    EXPECT_EQ(ask().error, QNetworkReply::RemoteHostClosedError);

    service.fail("GET user-settings", {.delivery = Fault::Reset});
    EXPECT_NE(ask().error, QNetworkReply::NoError);
    service.heal();
    EXPECT_EQ(ask().status, 200);
}

TEST_F(LocalServiceTest, CanDoWhatItWasAskedAndStillFail) {
    const QString token = signIn(ownerEmail)[u"token"].toString();
    service.fail("POST tours", {.status = 500, .times = 1});
    send("POST", rest + "tours", JsonObject{{"id", "tour_7"}}, token);
    EXPECT_EQ(service.state.tour("tour_7"), nullptr);

    service.fail("POST tours", {.status = 500, .takesEffect = true, .times = 1});
    EXPECT_EQ(send("POST", rest + "tours", JsonObject{{"id", "tour_7"}}, token).status, 500);
    EXPECT_NE(service.state.tour("tour_7"), nullptr);
}

TEST_F(LocalServiceTest, HoldsAnAnswerUntilItIsReleased) {
    const QString token = signIn(ownerEmail)[u"token"].toString();
    service.fail("GET user-settings", {.held = true, .times = 1});
    auto *late = begin("GET", rest + "user-settings", {}, token);
    EXPECT_EQ(send("GET", rest + "guests", {}, token).status, 200);
    EXPECT_FALSE(late->isFinished());
    EXPECT_EQ(service.held(), 1);
    service.release();
    EXPECT_EQ(finish(late).status, 200);
}

TEST_F(LocalServiceTest, VanishesAndComesBackAtTheSameAddress) {
    const QString token = signIn(ownerEmail)[u"token"].toString(), address = service.address();
    service.stop();
    EXPECT_EQ(send("GET", rest + "guests", {}, token).error, QNetworkReply::ConnectionRefusedError);
    service.start();
    EXPECT_EQ(service.address(), address);
    EXPECT_EQ(send("GET", rest + "guests", {}, token).status, 200);
}

} // namespace
