#include "core/utils/read_only_utils.h"

bool isGuestForTour(const std::optional<AppUser> &user, const QString &tourId) {
    return user && user->assignedTours.contains(tourId);
}

bool isReadOnlyForTour(const std::optional<AppUser> &user, const QString &tourId,
                       const std::optional<AppSettings> &settings) {
    if (!isGuestForTour(user, tourId)) return false;
    if (user->isReadOnly || !settings) return true;
    const auto *permissions = settings->tourPermissions.find(tourId);
    return settings->isReadOnlyMode || (permissions && permissions->isReadOnly);
}
