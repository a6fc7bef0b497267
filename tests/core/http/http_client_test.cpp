#include "core/http/http_client.h"
#include "local_service/http_server.h"
#include "support/run_loop.h"

#include <QTcpSocket>
#include <QTimer>
#include <gtest/gtest.h>

namespace {

// Answers with what the test put under a path; "" closes the connection, no entry leaves the request waiting.
class Server {
public:
    Server() { listener.listen(QHostAddress::LocalHost); }
    QByteArray address() const { return "http://127.0.0.1:" + QByteArray::number(listener.serverPort()); }

    QMap<QByteArray, QByteArray> answers;
    QList<QByteArray> closing; // after the answer
    QByteArray drips;          // answers a byte each 20 ms, for ever
    QList<local_service::Request> arrived;

private:
    void answer(const local_service::Request &request, QTcpSocket *socket) {
        arrived << request;
        const QByteArray path = request.target.split('?').first();
        if (path == drips) {
            socket->write("HTTP/1.1 200 OK\r\n\r\n");
            auto *timer = new QTimer(socket);
            timer->callOnTimeout(socket, [socket] { socket->write("x"); });
            timer->start(20);
            return;
        }
        const auto answer = answers.find(path);
        if (answer == answers.end()) return;
        if (answer->isEmpty())
            socket->abort();
        else
            socket->write(*answer);
        if (closing.contains(path)) socket->disconnectFromHost();
    }
    local_service::HttpServer listener{
        [this](const local_service::Request &request, QTcpSocket *socket) { answer(request, socket); }};
};

QByteArray reply(int status, const QByteArray &body, const QByteArray &headers = "Content-Type: application/json\r\n") {
    return "HTTP/1.1 " + QByteArray::number(status) + " Status\r\n" + headers +
           "Content-Length: " + QByteArray::number(body.size()) + "\r\n\r\n" + body;
}

std::optional<HttpFailure> failureOf(Task<HttpAnswer> task) {
    try {
        resultOf(task);
    } catch (const HttpFailure &failure) {
        return failure;
    }
    return {};
}

class HttpClientTest : public testing::Test {
protected:
    static void SetUpTestSuite() { qputenv("QT_NETWORK_H2C_ALLOWED", "1"); } // HTTP/2 shows itself without TLS, too

    QUrl url(const QByteArray &target, const Server *of = nullptr) {
        return QUrl::fromEncoded((of ? of : &server)->address() + target);
    }
    Server server;
    HttpClient http;
};

TEST_F(HttpClientTest, SendsWhatItWasGivenToTheLetter) {
    server.answers["/a%2Fb"] = reply(200, "{}");
    resultOf(http.send({.method = "POST",
                        .url = url("/a%2Fb?q=1%2B1%20%26&t=%C3%B6,"),
                        .headers = {{"Authorization", "Bearer t1"}, {"Content-Type", "application/json"}},
                        .body = R"({"n":3.0})"}));
    ASSERT_EQ(server.arrived.size(), 1);
    EXPECT_EQ(server.arrived[0].method, "POST");
    EXPECT_EQ(server.arrived[0].target, "/a%2Fb?q=1%2B1%20%26&t=%C3%B6,");
    EXPECT_EQ(server.arrived[0].body, R"({"n":3.0})");
    EXPECT_EQ(server.arrived[0].header("authorization"), "Bearer t1");
    EXPECT_EQ(server.arrived[0].header("content-type"), "application/json");
}

TEST_F(HttpClientTest, ReadsTheBodyAsJsonElseAsText) {
    Json::List many;
    for (int i = 0; i < 30'000; ++i) many << i;
    const struct {
        QByteArray body, type;
        Json expected;
    } cases[] = {
        {R"({"z":1,"a":3.0})", "application/json", JsonObject{{"z", 1}, {"a", 3.0}}},
        {"\xEF\xBB\xBF[1]", "application/json; charset=UTF-8", Json::List{1}},
        {"[1]", "text/html", Json::List{1}},
        {"<html>", "text/html", "<html>"},
        {R"({"cut":)", "application/json", R"({"cut":)"},
        {"", "application/json", nullptr},
        {"[1]", "image/png", nullptr},
        {Json(many).toUtf8(), "application/json", many},
    };
    for (const auto &[body, type, expected] : cases) {
        server.answers["/"] = reply(200, body, "Content-Type: " + type + "\r\n");
        const auto answer = resultOf(http.send({.url = url("/")}));
        EXPECT_EQ(answer.json, expected) << body.left(40).toStdString();
        EXPECT_EQ(answer.body, body);
    }
}

TEST_F(HttpClientTest, EachFailureHasItsKind) {
    server.answers["/refused"] = reply(403, R"({"code":"rest_forbidden"})");
    server.answers["/reset"] = "";
    server.answers["/half"] = reply(200, R"({"a":1})").chopped(3);
    server.answers["/half-refusal"] = reply(500, R"({"a":1})").chopped(3);
    server.closing = {"/half", "/half-refusal"};
    const struct {
        QUrl url;
        HttpFailure::Kind kind;
        int status;
        bool mayHaveArrived;
    } cases[] = {
        {url("/refused"), HttpFailure::BadStatus, 403, true},
        {url("/reset"), HttpFailure::Connection, 0, true},
        {url("/half"), HttpFailure::Connection, 0, true},
        {url("/half-refusal"), HttpFailure::Connection, 0, true},
        {url("/silent"), HttpFailure::TimeOut, 0, true},
        {QUrl("http://127.0.0.1:1/"), HttpFailure::Connection, 0, false},
        {QUrl("http://nowhere.invalid/"), HttpFailure::Connection, 0, false},
        {QUrl("gopher://127.0.0.1/"), HttpFailure::Other, 0, false},
    };
    for (const auto &expected : cases)
        for (const QByteArray method : {"GET", "POST", "DELETE"}) {
            SCOPED_TRACE((method + " " + expected.url.toEncoded()).toStdString());
            const bool isSilent = expected.kind == HttpFailure::TimeOut;
            const auto failure = failureOf(http.send({.method = method,
                                                      .url = expected.url,
                                                      .body = method == "POST" ? "{}" : "",
                                                      .silence = std::chrono::seconds(isSilent ? 1 : 30)}));
            ASSERT_TRUE(failure);
            EXPECT_EQ(failure->kind, expected.kind) << failure->what();
            EXPECT_EQ(failure->status(), expected.status);
            EXPECT_EQ(failure->mayHaveArrived, expected.mayHaveArrived);
            EXPECT_EQ(failure->request.url, expected.url);
        }
    const auto refused = failureOf(http.send({.url = url("/refused")}));
    EXPECT_EQ(refused->answer->json[u"code"], "rest_forbidden");
}

TEST_F(HttpClientTest, AnAnswerWithoutEndEnds) {
    server.answers["/endless"] = "HTTP/1.1 200 OK\r\n\r\n" + QByteArray(3'000'000, 'x');
    server.answers["/announced"] = "HTTP/1.1 200 OK\r\nContent-Length: 9000000000\r\n\r\nx";
    for (const auto *path : {"/endless", "/announced"}) {
        const auto failure = failureOf(http.send({.url = url(path), .largestAnswer = 2'000'000}));
        ASSERT_TRUE(failure);
        EXPECT_EQ(failure->message(), "The answer is too large");
    }
    server.answers["/whole"] = reply(200, QByteArray(2'000'001, 'x'));
    EXPECT_TRUE(failureOf(http.send({.url = url("/whole"), .largestAnswer = 2'000'000})));
    EXPECT_FALSE(failureOf(http.send({.url = url("/whole"), .largestAnswer = 2'000'001})));
}

// Thousands of venues of whom little is known: packed, they are a hundredth.
TEST_F(HttpClientTest, ALargeAnswerMayComePacked) {
    const QByteArray venue = R"({"contactEmail":null,"contactPhone":null,"capacity":null,"website":null},)";
    const QByteArray body = '[' + venue.repeated(200'000).chopped(1) + ']';
    server.answers["/packed"] =
        reply(200, qCompress(body).mid(4), "Content-Type: application/json\r\nContent-Encoding: deflate\r\n");
    EXPECT_EQ(resultOf(http.send({.url = url("/packed")})).body.size(), body.size());
    EXPECT_TRUE(failureOf(http.send({.url = url("/packed"), .largestAnswer = 1'000'000})));
}

TEST_F(HttpClientTest, AnAnswerThatComesInDropsEnds) {
    server.drips = "/drops";
    const auto failure = failureOf(http.send({.url = url("/drops"), .longest = std::chrono::milliseconds(300)}));
    ASSERT_TRUE(failure);
    EXPECT_EQ(failure->kind, HttpFailure::TimeOut);
}

TEST_F(HttpClientTest, TheRequestDecidesWhichStatusCounts) {
    server.answers["/"] = reply(404, "gone", "Content-Type: text/plain\r\n");
    EXPECT_EQ(resultOf(http.send({.url = url("/"), .accepts = [](int status) { return status == 404; }})).json, "gone");
}

// After an answered request the connection is used again: there Qt repeats by itself what the server closed on.
TEST_F(HttpClientTest, WhatChangesSomethingArrivesOnce) {
    server.answers["/fine"] = reply(200, "{}");
    server.answers["/reset"] = "";
    for (const QByteArray method : {"POST", "PUT", "DELETE"})
        for (const QByteArray body : {"", R"({"email":"guest@example.org"})"}) {
            SCOPED_TRACE((method + " " + body).toStdString());
            resultOf(http.send({.url = url("/fine")}));
            server.arrived.clear();
            const auto failure = failureOf(http.send({.method = method, .url = url("/reset"), .body = body}));
            ASSERT_TRUE(failure);
            EXPECT_EQ(failure->kind, HttpFailure::Connection);
            EXPECT_TRUE(failure->mayHaveArrived);
            ASSERT_EQ(server.arrived.size(), 1);
            EXPECT_EQ(server.arrived[0].body, body);
        }
    server.answers["/expired"] = reply(401, "{}", "WWW-Authenticate: Basic realm=\"x\"\r\n");
    const auto expired = failureOf(http.send({.method = "POST", .url = url("/expired"), .body = "{}"}));
    EXPECT_EQ(expired->status(), 401);
}

TEST_F(HttpClientTest, NoOtherProtocolIsOffered) {
    server.answers["/"] = reply(200, "{}");
    resultOf(http.send({.url = url("/")}));
    EXPECT_EQ(server.arrived[0].header("Upgrade"), "");
}

TEST_F(HttpClientTest, ARedirectCarriesTheTokenOnlyWithinItsOrigin) {
    Server other;
    other.answers["/there"] = server.answers["/there"] = reply(200, "{}");
    const HttpHeaders headers{{"Authorization", "Bearer t1"}, {"AccessKey", "k"}, {"User-Agent", "Velquarin"}};
    const struct {
        QByteArray method;
        int status;
        bool leaves;
        QByteArray follows; // the method that arrives there, none when the redirect is a failure
    } cases[] = {
        {"GET", 301, false, "GET"}, {"GET", 302, true, "GET"},   {"GET", 308, true, "GET"},
        {"POST", 302, false, ""},   {"POST", 303, false, "GET"}, {"POST", 307, false, "POST"},
        {"POST", 307, true, ""},    {"DELETE", 301, false, ""},
    };
    for (const auto &expected : cases) {
        SCOPED_TRACE((expected.method + " " + QByteArray::number(expected.status)).toStdString());
        auto &target = expected.leaves ? other : server;
        const QByteArray location = expected.leaves ? other.address() + "/there" : QByteArray("/there");
        server.answers["/here"] = reply(expected.status, "", "Location: " + location + "\r\n");
        server.arrived.clear();
        target.arrived.clear();
        const auto failure = failureOf(http.send({.method = expected.method,
                                                  .url = url("/here"),
                                                  .headers = headers,
                                                  .body = expected.method == "POST" ? "{}" : ""}));
        EXPECT_EQ(failure ? failure->status() : 0, expected.follows.isEmpty() ? expected.status : 0);
        if (expected.follows.isEmpty()) continue;
        const auto &arrived = target.arrived.last();
        EXPECT_EQ(arrived.target, "/there");
        EXPECT_EQ(arrived.method, expected.follows);
        EXPECT_EQ(arrived.body, expected.follows == "POST" ? "{}" : "");
        EXPECT_EQ(arrived.header("Authorization"), expected.leaves ? "" : "Bearer t1");
        EXPECT_EQ(arrived.header("AccessKey"), expected.leaves ? "" : "k");
        EXPECT_EQ(arrived.header("User-Agent"), "Velquarin");
    }
    server.answers["/round"] = reply(302, "", "Location: /round\r\n");
    EXPECT_EQ(failureOf(http.send({.url = url("/round")}))->status(), 302);
}

TEST_F(HttpClientTest, KeepsNoCookies) {
    server.answers["/"] = reply(200, "{}", "Set-Cookie: session=1; Path=/\r\n");
    resultOf(http.send({.url = url("/")}));
    resultOf(http.send({.url = url("/")}));
    EXPECT_EQ(server.arrived.last().header("Cookie"), "");
}

TEST_F(HttpClientTest, AStopEndsOneRequestAndNoOther) {
    std::stop_source stop;
    const auto stopped = http.send({.url = url("/silent"), .stop = stop.get_token()});
    const auto other = http.send({.url = url("/silent"), .silence = std::chrono::milliseconds(100)});
    stop.request_stop();
    EXPECT_EQ(failureOf(stopped)->kind, HttpFailure::Cancelled);
    EXPECT_EQ(failureOf(other)->kind, HttpFailure::TimeOut);
    server.arrived.clear();
    EXPECT_EQ(failureOf(http.send({.url = url("/silent"), .stop = stop.get_token()}))->kind, HttpFailure::Cancelled);
    EXPECT_TRUE(server.arrived.isEmpty());
}

TEST_F(HttpClientTest, ItsRequestsEndWithTheClient) {
    std::optional<Task<HttpAnswer>> waiting;
    {
        HttpClient shortLived;
        waiting = shortLived.send({.url = url("/silent")});
    }
    EXPECT_THROW(resultOf(*waiting), Abandoned);
}

Task<> letGoOnceAnswered(std::unique_ptr<HttpClient> client, HttpRequest request) {
    co_await client->send(request).finish();
}

TEST_F(HttpClientTest, WhoWaitsMayLetGoOfTheLastClient) {
    std::stop_source stop;
    auto client = std::make_unique<HttpClient>(QUrl(server.address())); // with connections of its own
    const auto waiting = letGoOnceAnswered(std::move(client), {.url = url("/silent"), .stop = stop.get_token()});
    ASSERT_TRUE(runUntil([this] { return !server.arrived.isEmpty(); }));
    stop.request_stop();
    resultOf(waiting);
}

TEST_F(HttpClientTest, ReportsHowMuchIsSent) {
    server.answers["/"] = reply(200, "{}");
    qint64 sent = 0;
    resultOf(http.send(
        {.method = "POST", .url = url("/"), .body = QByteArray(1000, 'x'), .onProgress = [&](qint64 done, qint64) {
             sent = std::max(sent, done);
         }}));
    EXPECT_EQ(sent, 1000);
}

class Recorder : public FailureInterceptor {
public:
    Recorder(QStringList *log, QString name, std::function<HttpAnswer(HttpFailure)> react)
        : log(log), name(std::move(name)), react(std::move(react)) {}
    Task<HttpAnswer> onError(HttpFailure failure) override {
        *log << name + QString::number(failure.status());
        co_return react(failure);
    }

private:
    QStringList *log;
    QString name;
    std::function<HttpAnswer(HttpFailure)> react;
};

TEST_F(HttpClientTest, AFailurePassesTheInterceptorsInTheirOrder) {
    QStringList log;
    http.add(std::make_unique<Recorder>(&log, "first", [](HttpFailure failure) -> HttpAnswer {
        failure.answer->status = 418;
        throw failure;
    }));
    http.add(std::make_unique<Recorder>(&log, "second", [](const HttpFailure &failure) -> HttpAnswer {
        if (failure.request.extras.value("rescue").toBool()) return {.status = 200, .json = "rescued"};
        throw failure;
    }));
    http.add(
        std::make_unique<Recorder>(&log, "third", [](const HttpFailure &failure) -> HttpAnswer { throw failure; }));
    server.answers["/"] = reply(500, "{}");

    EXPECT_EQ(resultOf(http.send({.url = url("/"), .extras = {{"rescue", true}}})).json, "rescued");
    EXPECT_EQ(log, QStringList({"first500", "second418"}));
    log.clear();
    EXPECT_EQ(failureOf(http.send({.url = url("/")}))->status(), 418);
    EXPECT_EQ(log, QStringList({"first500", "second418", "third418"}));
}

} // namespace
