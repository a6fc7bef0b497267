#pragma once
// In whose workspaces a user may work: the own one, and those of main accounts in which a guest has something to do.
#include "features/tours/domain/tour_listing.h"

struct AccountChoice {
    std::optional<QString> mainAccountId; // none for the user's own
    QString title, email;
    bool isCurrent = false;
    bool operator==(const AccountChoice &) const = default;
};
QList<AccountChoice> accountChoices(const AppUser &user, const ShownAccount &shown);
