#pragma once
// What the tours list and the workspace share: how the list is filtered, when tours came, which routes are known.
// Nothing of it is stored.
#include "core/values/instant.h"
#include "core/values/route.h"
#include "features/auth/providers/account_providers.h"
#include "features/tours/domain/tour.h"

#include <QHash>

inline constexpr StateProvider<QString> tourSearchQueryProvider;
inline constexpr StateProvider<TourSortOrder> tourSortOrderProvider{[] { return TourSortOrder::DateCreated; }};
inline constexpr StateProvider<QStringList> selectedCountryFilterProvider;
inline constexpr StateProvider<QStringList> selectedArtistFilterProvider; // keys of artistChoicesProvider

inline constexpr StateProvider<bool> isSyncingProvider;
inline constexpr StateProvider<std::optional<Instant>> lastSyncTimestampProvider; // when tours came last

// Road routes that were fetched already, by routeKey().
inline constexpr StateProvider<QHash<QString, Route>> routeCacheProvider;
QString routeKey(const QList<GeoPoint> &waypoints); // the same for places less than some 50 metres apart
