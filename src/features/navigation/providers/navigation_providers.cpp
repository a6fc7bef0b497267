#include "features/navigation/providers/navigation_providers.h"

#include "features/navigation/providers/page_table.h"
#include "features/tours/providers/tour_rights_provider.h"
#include "features/tours/providers/workspace_providers.h"

TourTab selectedTab(Ref &ref, const QString &tourId) {
    const ShownTabs tabs = ref.watch(tourRightsProvider(tourId)).tabs;
    return tabs[std::clamp<qsizetype>(ref.watch(selectedTabIndexProvider), 0, tabs.size() - 1)];
}

void closeOverlays(Scope &scope) {
    for (const PageOverTour &page : scope.read(pageTableProvider)->overTour) page.close(scope);
    scope.write(advanceTemplateEditorDataProvider, {});
}

void closeShows(Scope &scope) {
    for (const PageOverTour &page : scope.read(pageTableProvider)->overTour)
        if (page.showsTour) page.close(scope);
}

void selectTour(Scope &scope, const QString &tourId) {
    scope.write(selectedTourIdProvider, tourId);
    scope.write(activeTourIdProvider, tourId);
}

void openTour(Scope &scope, const QString &tourId, int tabIndex) {
    closeOverlays(scope);
    selectTour(scope, tourId);
    scope.write(selectedTabIndexProvider, tabIndex);
}

void showDashboard(Scope &scope) {
    closeOverlays(scope);
    selectTour(scope, {});
}

void showSettings(Scope &scope, SettingsCategory category) {
    showDashboard(scope);
    scope.write(firstSettingsCategoryProvider, category);
    scope.write(settingsScreenVisibleProvider, true);
}

bool goBack(Scope &scope) {
    const auto table = scope.read(pageTableProvider);
    const auto topmost = std::find_if(table->overTour.rbegin(), table->overTour.rend(),
                                      [&scope](const PageOverTour &page) { return page.isOpen(scope); });
    if (topmost != table->overTour.rend()) return topmost->close(scope), true;
    if (scope.read(activeTourIdProvider).isEmpty()) return false;
    if (scope.read(selectedTabIndexProvider) != 0)
        scope.write(selectedTabIndexProvider, 0);
    else
        selectTour(scope, {});
    return true;
}
