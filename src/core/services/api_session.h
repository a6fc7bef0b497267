#pragma once
// What the client of the web service needs of the signed-in user.
#include "core/async/task.h"

#include <QString>

#include <functional>
#include <optional>

struct ApiSession {
    struct User {
        QString id;
        QString token;
        bool operator==(const User &) const = default;
    };
    std::function<std::optional<User>()> user = [] { return std::optional<User>(); }; // none: nobody is signed in
    std::function<QString()> actingUserId = [] { return QString(); }; // on whose behalf the user acts; empty likewise

    // The stored session.
    std::function<Task<QString>()> refreshToken; // empty when there is none
    std::function<Task<>(QString token)> saveToken;
    std::function<Task<>(QString token)> saveRefreshToken;

    std::function<void(QString token)> updateToken; // gives the signed-in user another token
    std::function<Task<>(QString reason)> expire;   // signs out; the reason is shown unless another one is set already
    std::function<void()> refused = [] {};          // the web service doesn't allow the user something
};

// The extra of a request that tells for whom it was made.
inline const QString userOfRequest = "user_id";
