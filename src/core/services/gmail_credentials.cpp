#include "core/services/gmail_credentials.h"

#include "core/http/http_client.h"
#include "core/http/web_address.h"

namespace {

QString requiredText(const Json &json, QStringView key) {
    const Json &value = json[key];
    if (!value.isText()) throw ReadError(key.toString() + " is no text");
    return value.toString();
}

// Answers with what the service says; its refusals carry no token.
Task<Json> askTokenEndpoint(QUrl endpoint, QByteArray form, std::stop_token stop) {
    HttpClient http;
    const HttpRequest request{.method = "POST",
                              .url = endpoint,
                              .headers = {{"Content-Type", "application/x-www-form-urlencoded; charset=utf-8"}},
                              .body = form.sliced(1), // behind the question mark
                              .mustNotArriveTwice = true,
                              .longest = std::chrono::minutes(1),
                              .accepts = [](int status) { return isSuccess(status) || status == 400; },
                              .stop = stop};
    const HttpAnswer answer = co_await http.send(request);
    const QString refusal = answer.json[u"error"].toString();
    if (refusal == "invalid_grant") throw GmailSignInOver();
    if (!isSuccess(answer.status)) throw std::runtime_error("Token exchange failed: " + refusal.toStdString());
    co_return answer.json;
}

// An answer that names nothing grants all that was asked for.
bool isWhole(const QString &granted) {
    return granted.isEmpty() || (granted.contains("/gmail.send") && granted.contains("/gmail.readonly"));
}

GmailCredentials credentialsIn(const Json &answer, Instant now) {
    const Json &lifetime = answer[u"expires_in"];
    if (!lifetime.isInteger() || answer[u"token_type"].toString("Bearer") != "Bearer")
        throw ReadError("The answer of the sign-in service can't be understood");
    return {.accessToken = requiredText(answer, u"access_token"),
            .refreshToken = answer[u"refresh_token"].toString(),
            .expiry = now + std::chrono::seconds(lifetime.toInteger())};
}

} // namespace

GmailCredentials GmailCredentials::fromRecord(const QString &text) {
    const auto record = Json::parse(text);
    if (!record) throw ReadError("it is no JSON");
    const auto expiry = DateTime::parse(requiredText(*record, u"expiry"));
    if (!expiry) throw ReadError("expiry is no date");
    return {.accessToken = requiredText(*record, u"access_token"),
            .refreshToken = (*record)[u"refresh_token"].isNull() ? QString() : requiredText(*record, u"refresh_token"),
            .expiry = expiry->instant()};
}

QString GmailCredentials::toRecord() const {
    return QString::fromUtf8(Json(JsonObject{{"access_token", accessToken},
                                             {"refresh_token", filled(refreshToken)},
                                             {"expiry", DateTime::utc(expiry).toIso()}})
                                 .toUtf8());
}

Task<GmailCredentials> exchangeConsent(Installation::OAuthClient client, GmailConsent consent,
                                       std::shared_ptr<Clock> clock, std::stop_token stop) {
    const QByteArray form = query({{"client_id", client.id},
                                   {"client_secret", client.secret},
                                   {"code", consent.code},
                                   {"redirect_uri", consent.redirectAddress},
                                   {"grant_type", "authorization_code"},
                                   {"code_verifier", consent.codeVerifier}});
    const Json answer = co_await askTokenEndpoint(client.token, form, stop);
    if (!isWhole(answer[u"scope"].toString())) throw GmailBoxUnticked();
    co_return credentialsIn(answer, clock->instant());
}

Task<GmailCredentials> renewCredentials(Installation::OAuthClient client, GmailCredentials expired,
                                        std::shared_ptr<Clock> clock) {
    if (expired.refreshToken.isEmpty()) throw GmailSignInOver();
    const QByteArray form = query({{"client_id", client.id},
                                   {"client_secret", client.secret},
                                   {"refresh_token", expired.refreshToken},
                                   {"grant_type", "refresh_token"}});
    const Instant early = clock->instant() - std::chrono::seconds(20);
    GmailCredentials fresh = credentialsIn(co_await askTokenEndpoint(client.token, form, {}), early);
    fresh.refreshToken = expired.refreshToken;
    co_return fresh;
}
