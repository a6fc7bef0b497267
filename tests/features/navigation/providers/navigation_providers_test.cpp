#include "features/navigation/providers/navigation_providers.h"

#include "app/pages.h"
#include "features/settings/domain/advance_template.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/providers/workspace_providers.h"
#include "support/run_loop.h"

#include <gtest/gtest.h>

namespace {

const ShowDayData show{shared(ItineraryItem{}), shared(Tour{})};

TEST(Navigation, BackClosesWhatLiesOnTopAndThenTheTour) {
    Scope scope;
    scope.write(pageTableProvider, shared(pageTable()));
    QObject screen;
    scope.watch(settingsScreenVisibleProvider, &screen, [](bool) {});
    openTour(scope, "tour", 3);
    scope.write(settingsScreenVisibleProvider, true);
    scope.write(guestListDataProvider, show);
    scope.write(merchSheetDataProvider, show);
    scope.write(advanceTemplatesListVisibleProvider, true);
    scope.write(advanceTemplateEditorVisibleProvider, true);

    const auto opened = [&scope] {
        QStringList open;
        if (scope.read(advanceTemplateEditorVisibleProvider)) open << "editor";
        if (scope.read(advanceTemplatesListVisibleProvider)) open << "templates";
        if (scope.read(merchSheetDataProvider)) open << "merchandise";
        if (scope.read(guestListDataProvider)) open << "guests";
        if (scope.read(settingsScreenVisibleProvider)) open << "settings";
        if (scope.read(selectedTabIndexProvider)) open << "invoices";
        return open << scope.read(activeTourIdProvider);
    };
    QStringList expected{"editor", "templates", "merchandise", "guests", "settings", "invoices", "tour"};
    while (expected.size() > 1) {
        EXPECT_EQ(opened(), expected);
        EXPECT_TRUE(goBack(scope));
        expected.removeFirst();
    }
    EXPECT_EQ(opened(), expected);
    EXPECT_TRUE(goBack(scope));
    EXPECT_EQ(scope.read(activeTourIdProvider) + scope.read(selectedTourIdProvider), "");
    EXPECT_FALSE(goBack(scope));
}

TEST(Navigation, GoingSomewhereClosesEveryPageOverTheTour) {
    Scope scope;
    scope.write(pageTableProvider, shared(pageTable()));
    QObject screen;
    scope.watch(settingsScreenVisibleProvider, &screen, [](bool) {});
    const auto isClean = [&scope] {
        return !scope.read(showPreparationDataProvider) && !scope.read(stagePlotDataProvider) &&
               !scope.read(defaultTemplatesScreenVisibleProvider) && !scope.read(advanceTemplateEditorDataProvider);
    };
    const auto clutter = [&scope] {
        scope.write(showPreparationDataProvider, show);
        scope.write(stagePlotDataProvider, show);
        scope.write(defaultTemplatesScreenVisibleProvider, true);
        scope.write(advanceTemplateEditorDataProvider, shared(AdvanceTemplate{}));
        scope.write(settingsScreenVisibleProvider, true);
    };
    clutter();
    openTour(scope, "tour", 2);
    EXPECT_TRUE(isClean());
    EXPECT_FALSE(scope.read(settingsScreenVisibleProvider));
    EXPECT_EQ(scope.read(activeTourIdProvider), "tour");
    EXPECT_EQ(scope.read(selectedTourIdProvider), "tour");
    EXPECT_EQ(scope.read(selectedTabIndexProvider), 2);

    clutter();
    showSettings(scope);
    EXPECT_TRUE(isClean());
    EXPECT_TRUE(scope.read(settingsScreenVisibleProvider));
    EXPECT_EQ(scope.read(activeTourIdProvider), "");

    clutter();
    showDashboard(scope);
    EXPECT_TRUE(isClean());
    EXPECT_FALSE(scope.read(settingsScreenVisibleProvider));
}

TEST(Navigation, TheSettingsAreClosedWhenTheWorkspaceGoes) {
    Scope scope;
    {
        QObject workspace;
        scope.watch(settingsScreenVisibleProvider, &workspace, [](bool) {});
        scope.write(settingsScreenVisibleProvider, true);
        runPending();
        EXPECT_TRUE(scope.read(settingsScreenVisibleProvider));
    }
    runPending();
    EXPECT_FALSE(scope.read(settingsScreenVisibleProvider));
}

} // namespace
