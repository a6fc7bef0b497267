#pragma once
#include "shared/domain/app_user.h"

// Whose account the settings page shows.
struct AccountInfo {
    QString name = "...", email = "...", id = "..."; // while nobody is signed in
    bool operator==(const AccountInfo &) const = default;
};

// That of the main account for which the user works as a guest, else his own.
AccountInfo accountInfo(const std::optional<AppUser> &user, const std::optional<QString> &mainAccountId);
