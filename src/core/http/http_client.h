#pragma once
// Requests over HTTP:
//     const auto answer = co_await http.send({.url = QUrl::fromEncoded("https://example.org/a%2Fb?q=c%2B%2B")});
// What is no answer is thrown as HttpFailure. Before that it passes the client's interceptors in their order. Every
// request ends: when nothing more comes, when it takes too long in all, when its answer is too large.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "core/values/json.h"

#include <QDeadlineTimer>
#include <QUrl>
#include <QVariantMap>

#include <chrono>
#include <stop_token>

class QNetworkAccessManager;
class QNetworkReply;

using HttpHeaders = QList<std::pair<QByteArray, QByteArray>>;
QByteArray headerIn(const HttpHeaders &headers, QByteArrayView name); // whatever the letter case; empty when absent
void setHeader(HttpHeaders &headers, const QByteArray &name, const QByteArray &value);

inline bool isSuccess(int status) { return status >= 200 && status <= 299; }

struct HttpRequest {
    QByteArray method = "GET";
    // Put together from percent-encoded texts and read with QUrl::fromEncoded: a "/" inside a segment survives only
    // so, and QUrlQuery leaves "+" as it is, which servers read as a blank.
    QUrl url;
    HttpHeaders headers = {};
    QByteArray body = {};
    QVariantMap extras = {};                                      // not sent; kept when the request is sent again
    bool waitsOffline = true;                                     // else it fails at once without a network
    bool mustNotArriveTwice = false;                              // an invitation, an upload: no interceptor repeats it
    std::chrono::milliseconds silence = std::chrono::minutes(1);  // the longest time without a byte
    std::chrono::milliseconds longest = std::chrono::minutes(10); // in all, with each repeat and the wait for a network
    qint64 largestAnswer = 100'000'000;                           // in bytes
    bool (*accepts)(int status) = &isSuccess;                     // what counts as an answer
    std::function<Json()> like = {};                              // of a large answer, see parseJson(); on a worker
    std::function<void(qint64 done, qint64 total)> onProgress = {}; // of the sent body, else of the answer
    std::stop_token stop = {};
    QDeadlineTimer deadline = QDeadlineTimer::Forever; // set from `longest` when it is first sent
};

struct HttpAnswer {
    int status = 0;
    HttpHeaders headers;
    QByteArray body;
    Json json; // what the body says: a text when it is no JSON, null when empty
};

struct HttpFailure : std::runtime_error {
    enum Kind { Connection, TimeOut, BadStatus, Cancelled, Other };
    HttpFailure(Kind kind, const QString &message, HttpRequest request, std::optional<HttpAnswer> answer = {});

    Kind kind;
    HttpRequest request;
    std::optional<HttpAnswer> answer; // when its status was not accepted
    bool mayHaveArrived = true;       // the server may have acted on the request all the same

    int status() const { return answer ? answer->status : 0; }
    Json json() const { return answer ? answer->json : Json(); }
    QString message() const { return QString::fromUtf8(what()); }
};

// Sees each failure of its client, once those before it have passed it on: it gives an answer in its place, or throws
// what it passes on.
class FailureInterceptor : public QObject {
public:
    virtual Task<HttpAnswer> onError(HttpFailure failure) = 0;
};

// All clients share their connections; each has interceptors of its own. Its requests end when it goes.
class HttpClient : public QObject {
public:
    HttpClient();
    explicit HttpClient(const QUrl &proxy); // which leads to every host, over connections of its own
    ~HttpClient() override;
    void add(std::unique_ptr<FailureInterceptor> interceptor);
    Task<HttpAnswer> send(HttpRequest request);

private:
    Task<HttpAnswer> follow(HttpRequest request);
    Task<HttpAnswer> exchange(HttpRequest request);

    std::shared_ptr<QNetworkAccessManager> network;
    std::vector<std::unique_ptr<FailureInterceptor>> interceptors;
};

// A client without interceptors, for pages and pictures from anywhere.
std::shared_ptr<HttpClient> plainHttpClient(Ref &ref);
inline constexpr Service<HttpClient> httpClientProvider{&plainHttpClient};
