#pragma once
// What the tours list and the workspace share: which tour is open, how the list is filtered, and in whose workspace the
// user works. Nothing of it is stored.
#include "core/state/scope.h"
#include "core/values/date_time.h"
#include "core/values/route.h"
#include "features/tours/domain/tour.h"

#include <QHash>

inline constexpr StateProvider<QString> selectedTourIdProvider; // chosen in a list; empty when none is
inline constexpr StateProvider<QString> activeTourIdProvider;   // open in the workspace; likewise

inline constexpr StateProvider<QString> tourSearchQueryProvider;
inline constexpr StateProvider<TourSortOrder> tourSortOrderProvider{[] { return TourSortOrder::DateCreated; }};
inline constexpr StateProvider<QStringList> selectedCountryFilterProvider;
inline constexpr StateProvider<QStringList> selectedArtistFilterProvider; // keys of artistChoicesProvider

inline constexpr StateProvider<bool> isSyncingProvider;
inline constexpr StateProvider<std::optional<DateTime>> lastSyncTimestampProvider; // when tours came last

// Whether a guest works in the workspace of a main account, and of which. enterWorkspace() changes both.
inline constexpr StateProvider<bool> viewingGuestToursProvider;
inline constexpr StateProvider<std::optional<QString>> selectedGuestMainAccountIdProvider;

// That of the main account, or the user's own. No tour of the one before stays open.
void enterWorkspace(Scope &scope, std::optional<QString> mainAccountId = {});

// On whose behalf the signed-in user acts: whose data is stored on the web service and asked for there. Empty while
// nobody is signed in.
QString targetUserId(Ref &ref);
inline constexpr Derived<QString> targetUserIdProvider{&targetUserId};

// Road routes that were fetched already, by routeKey().
inline constexpr StateProvider<QHash<QString, Route>> routeCacheProvider;
QString routeKey(const QList<GeoPoint> &waypoints); // the same for places less than some 50 metres apart
