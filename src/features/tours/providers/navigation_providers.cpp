#include "features/tours/providers/navigation_providers.h"

#include "features/tours/providers/workspace_providers.h"

namespace {

constexpr const ShowDayProvider *sheets[] = {&showPreparationDataProvider,
                                             &guestListDataProvider,
                                             &setlistDataProvider,
                                             &riderDataProvider,
                                             &stagePlotDataProvider,
                                             &crewSheetDataProvider,
                                             &pressAccreditationDataProvider,
                                             &merchSheetDataProvider};

bool closeFirst(Scope &scope, std::initializer_list<const StateProvider<bool> *> pages) {
    for (const auto *page : pages) {
        if (!scope.read(*page)) continue;
        scope.write(*page, false);
        return true;
    }
    return false;
}

bool closeFirstSheet(Scope &scope) {
    for (const auto *sheet : sheets) {
        if (!scope.read(*sheet)) continue;
        scope.write(*sheet, {});
        return true;
    }
    return false;
}

} // namespace

void closeOverlays(Scope &scope) {
    for (const auto *sheet : sheets) scope.write(*sheet, {});
    scope.write(advanceTemplateEditorDataProvider, {});
    for (const auto *page : {&settingsScreenVisibleProvider, &advanceTemplatesListVisibleProvider,
                             &advanceTemplateEditorVisibleProvider, &defaultTemplatesScreenVisibleProvider})
        scope.write(*page, false);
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

void showSettings(Scope &scope) {
    showDashboard(scope);
    scope.write(settingsScreenVisibleProvider, true);
}

bool goBack(Scope &scope) {
    if (closeFirst(scope, {&advanceTemplateEditorVisibleProvider, &advanceTemplatesListVisibleProvider,
                           &defaultTemplatesScreenVisibleProvider}) ||
        closeFirstSheet(scope) || closeFirst(scope, {&settingsScreenVisibleProvider}))
        return true;
    if (scope.read(activeTourIdProvider).isEmpty()) return false;
    if (scope.read(selectedTabIndexProvider) != 0)
        scope.write(selectedTabIndexProvider, 0);
    else
        selectTour(scope, {});
    return true;
}
