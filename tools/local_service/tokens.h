#pragma once
// The session tokens of the service: signed ones that expire, and refresh tokens that are good for one renewal.
#include "core/values/json.h"

#include <QByteArray>
#include <QHash>
#include <QString>

#include <optional>

namespace local_service {

class Tokens {
public:
    Tokens();
    QString issue(qint64 account);
    QString issueRefresh(qint64 account);

    std::optional<qint64> accountOf(const QString &token) const; // none when expired or not ours
    bool redeem(const QString &refreshToken, qint64 account);    // it can't be used again

    void expire() { expiredUpTo = lastSerial; } // every token issued so far
    void forgetRefreshTokens() { refreshTokens.clear(); }

    Json toJson() const;
    void read(const Json &json);

private:
    QByteArray signature(const QByteArray &content) const;

    QByteArray key;
    qint64 lastSerial = 0, expiredUpTo = 0;
    QHash<QString, qint64> refreshTokens;
};

} // namespace local_service
