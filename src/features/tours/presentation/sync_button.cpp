#include "features/tours/presentation/sync_button.h"

#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/workspace_providers.h"

namespace {

QColor faintIconColor() { return withOpacity(AppTheme::current().text, 0.7); }

} // namespace

SyncButton::SyncButton(Scope &scope, const QString &tourId, QWidget *parent)
    : IconButton(AppIcon::sync, tourId.isEmpty() ? "Sync All Data" : "Sync Tour Data",
                 {.foreground = tourId.isEmpty() ? ThemeColor(faintIconColor) : ThemeColor(&AppTheme::primary),
                  .iconSize = tourId.isEmpty() ? 20 : 23},
                 parent) {
    scope.watch(isSyncingProvider, this, [this](bool isSyncing) { setBusy(isSyncing); });
    connect(this, &Button::clicked, this,
            [&scope, tourId] { (void)scope.notifier(tourListProvider).syncAllData(tourId); });
}
