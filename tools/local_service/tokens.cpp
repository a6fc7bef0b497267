#include "local_service/tokens.h"

#include "core/values/ids.h"

#include <QDateTime>
#include <QMessageAuthenticationCode>

namespace local_service {

namespace {

constexpr qint64 secondsToLive = 60 * 60;
constexpr auto base64 = QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals;

} // namespace

Tokens::Tokens() : key((randomUuid() + randomUuid()).toLatin1()) {}

QByteArray Tokens::signature(const QByteArray &content) const {
    return QMessageAuthenticationCode::hash(content, key, QCryptographicHash::Sha256).toBase64(base64);
}

QString Tokens::issue(qint64 account) {
    const qint64 now = QDateTime::currentSecsSinceEpoch();
    const Json header = JsonObject{{"typ", "JWT"}, {"alg", "HS256"}};
    const Json payload = JsonObject{{"iss", "velquarin"},
                                    {"iat", now},
                                    {"exp", now + secondsToLive},
                                    {"jti", ++lastSerial},
                                    {"data", JsonObject{{"user", JsonObject{{"id", QString::number(account)}}}}}};
    const QByteArray content = header.toUtf8().toBase64(base64) + '.' + payload.toUtf8().toBase64(base64);
    return content + '.' + signature(content);
}

QString Tokens::issueRefresh(qint64 account) {
    const QString token = randomUuid().remove('-') + randomUuid().remove('-');
    refreshTokens.insert(token, account);
    return token;
}

std::optional<qint64> Tokens::accountOf(const QString &token) const {
    const QByteArray text = token.toLatin1();
    const auto end = text.lastIndexOf('.');
    if (end < 0 || signature(text.first(end)) != text.mid(end + 1)) return {};
    const QByteArray content = QByteArray::fromBase64(text.first(end).split('.').last(), base64);
    const auto payload = Json::parse(QByteArrayView(content));
    if (!payload || (*payload)[u"jti"].toInteger() <= expiredUpTo) return {};
    if ((*payload)[u"exp"].toInteger() <= QDateTime::currentSecsSinceEpoch()) return {};
    return (*payload)[u"data"][u"user"][u"id"].toString().toLongLong();
}

bool Tokens::redeem(const QString &refreshToken, qint64 account) {
    const auto found = refreshTokens.constFind(refreshToken);
    if (found == refreshTokens.cend() || *found != account) return false;
    refreshTokens.erase(found);
    return true;
}

Json Tokens::toJson() const {
    JsonObject waiting;
    for (auto i = refreshTokens.begin(); i != refreshTokens.end(); ++i) waiting.set(i.key(), i.value());
    return JsonObject{{"key", QString::fromLatin1(key)},
                      {"lastSerial", lastSerial},
                      {"expiredUpTo", expiredUpTo},
                      {"refreshTokens", waiting}};
}

void Tokens::read(const Json &json) {
    key = json[u"key"].toString().toLatin1();
    lastSerial = json[u"lastSerial"].toInteger();
    expiredUpTo = json[u"expiredUpTo"].toInteger();
    refreshTokens.clear();
    for (const auto &[token, account] : json[u"refreshTokens"].map()) refreshTokens.insert(token, account.toInteger());
}

} // namespace local_service
