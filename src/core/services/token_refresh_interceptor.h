#pragma once
// Renews an expired session token, once for all requests that failed with it, and sends each of them again. Signs the
// user out when the session cannot be renewed.
#include "core/http/http_client.h"
#include "core/services/api_session.h"

class TokenRefreshInterceptor : public FailureInterceptor {
public:
    TokenRefreshInterceptor(HttpClient &client, QUrl site, ApiSession session);
    Task<HttpAnswer> onError(HttpFailure failure) override;

private:
    bool isSignedIn(const QString &userId) const;
    void requireSignedIn(const QString &userId) const;
    Task<HttpAnswer> repeatWithNewToken(HttpFailure failure, ApiSession::User user);
    Task<QString> refreshedToken(QString userId);
    Task<QString> renew(QString userId);
    Task<> forceLogout(ApiSession::User refused);

    HttpClient &client;
    HttpClient renewals; // without interceptors
    const QUrl site;
    const ApiSession session;

    std::optional<Task<QString>> renewal; // that runs, or ran last
    QString renewedFor;
    bool loggingOut = false;
};
