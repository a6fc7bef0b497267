#pragma once
#include "core/state/scope.h"
#include "features/workspace/domain/dashboard.h"

Dashboard dashboardOfUser(Ref &ref);
inline constexpr Derived<Dashboard> dashboardProvider{&dashboardOfUser, whileWatched};

QStringList dashboardReport(Ref &ref);
inline constexpr Derived<QStringList> dashboardReportProvider{&dashboardReport, whileWatched}; // for the log
