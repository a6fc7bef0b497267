#pragma once
// Whether the signed-in user may only look at a tour. User and settings are missing while they load.
#include "features/settings/domain/app_settings.h"
#include "shared/domain/app_user.h"

// The tour belongs to a main account, which assigned it to the user.
bool isGuestForTour(const std::optional<AppUser> &user, const QString &tourId);

// The settings are those of the account that is shown. Without them a guest only looks: nobody knows yet what he may.
bool isReadOnlyForTour(const std::optional<AppUser> &user, const QString &tourId,
                       const std::optional<AppSettings> &settings);
