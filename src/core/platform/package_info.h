#pragma once
#include "core/state/scope.h"

// The installed application.
struct PackageInfo {
    QString version = APP_VERSION; // 0.0.110
    bool operator==(const PackageInfo &) const = default;
};
inline constexpr Derived<PackageInfo> packageInfoProvider{[](Ref &) { return PackageInfo(); }};
