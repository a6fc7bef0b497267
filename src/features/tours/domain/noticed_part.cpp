#include "features/tours/domain/noticed_part.h"

#include "features/tours/domain/tour_lists.h"

std::optional<QString> accountOf(const Tour &tour, const std::optional<AppUser> &user) {
    if (!isGuestForTour(user, tour.id)) return {};
    return tour.ownerId.value_or(QString()).isEmpty() ? user->mainUserId : tour.ownerId;
}

std::optional<Tour> noticedPart(Tour tour, const std::optional<AppUser> &user, const ShownAccount &shown,
                                const std::optional<AppSettings> &settings) {
    if (!user) return {};
    const auto account = accountOf(tour, user);
    const bool isShared = isGuestForTour(user, tour.id);
    if (isShared && user->mainAccount(account).id.isEmpty()) return {};
    const QString owner = tour.ownerId.value_or(QString());
    const bool isNoLongerShared = !isShared && !owner.isEmpty() && owner != user->id;
    const auto ofAccount = account == shown.mainAccountId ? settings : std::nullopt;
    const ShownTabs tabs = isNoLongerShared ? ShownTabs() : visibleTabs(user, tour.id, account, ofAccount);
    if (isNoLongerShared || !viewRights(user, tour.id, account, ofAccount).seesItinerary) tour.tourPlans.clear();
    if (!tabs.contains(TourTab::Plan)) {
        tour.reminders.clear();
        tour.savedVenues.clear();
    }
    eachList([&](const QString &list, auto records) {
        if (hideableLists.contains(list) && !tabs.contains(hideableLists[list])) (tour.*records).clear();
    });
    return tour;
}
