#pragma once
// Sign-in, sign-out and account deletion: what the web service answers before and after there is a signed-in user.
#include "core/http/http_client.h"
#include "features/auth/data/auth_repository.h"

struct SignInAnswer {
    std::optional<AppUser> user; // already stored
    QString message;             // else why not, for people
};

class AuthService : public QObject {
public:
    struct Needs {
        QUrl site;
        std::shared_ptr<HttpClient> http; // knows nothing of tokens
        std::shared_ptr<AuthRepository> repository;
        std::shared_ptr<Clock> clock;
        std::function<void()> deleteWebCookies;
    };
    explicit AuthService(Needs needs) : needs(std::move(needs)) {}

    Task<SignInAnswer> login(QString userName, QString password); // never fails
    Task<bool> canSignIn();                                       // now: not offline, nor behind a hotel's own page
    Task<> logout();                                              // from this machine; the account doesn't notice
    Task<bool> deleteAccount(QString token);                      // whether the web service did it

private:
    HttpRequest tokenRequest(const QString &userName, const QString &password) const;
    Task<SignInAnswer> processAuthData(JsonObject reply);
    Task<Json> guestProfile(QString userId, QString token); // null when there is none
    Task<HttpAnswer> get(const QByteArray &path, const QString &token);

    const Needs needs;
};

std::shared_ptr<AuthService> makeAuthService(Ref &ref);
inline constexpr Service<AuthService> authServiceProvider{&makeAuthService};
