#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "features/shared/widgets/editor_heading.h"
#include "features/shared/widgets/editor_search_toolbar.h"
#include "features/shared/widgets/workspace_filters.h"
#include "features/shared/widgets/workspace_metrics.h"
#include "features/shared/widgets/workspace_navigation.h"
#include "features/shared/widgets/workspace_toolbar.h"
#include "support/run_loop.h"
#include "support/screenshot.h"

#include <QSignalSpy>
#include <QtTest>
#include <QtWidgets>
#include <gtest/gtest.h>

namespace {

const QList<WorkspaceDestination> views{
    {"Overview", AppIcon::dashboard}, {"Itinerary", AppIcon::route, 12}, {"Venues", AppIcon::venue, 0}};

TEST(WorkspaceNavigation, tellsOfEveryClick) {
    WorkspaceNavigation navigation(views, 1);
    const QSignalSpy chosen(&navigation, &WorkspaceNavigation::selected);
    const auto button = [&](int index) {
        return navigation.findChild<QAbstractButton *>("workspace-destination-" + QString::number(index));
    };
    EXPECT_TRUE(button(1)->isChecked());
    button(1)->click();
    button(2)->click();
    EXPECT_EQ(chosen, (QList<QVariantList>{{1}, {2}}));
    navigation.setDestinations({{"Overview", AppIcon::dashboard}, {"Itinerary", AppIcon::route, 13}});
    navigation.setSelected(0);
    EXPECT_TRUE(button(0)->isChecked());
    EXPECT_EQ(button(1)->accessibleName(), "Itinerary, 13");
    EXPECT_EQ(chosen.count(), 2);
}

TEST(WorkspaceToolbar, stacksInANarrowWindow) {
    QWidget window;
    auto *navigation = new WorkspaceNavigation(views);
    auto *action = new Button("Add Venue");
    (new QVBoxLayout(&window))->addWidget(new WorkspaceToolbar(navigation, {action}));
    window.resize(wideWindow, 300);
    window.show();
    runPending();
    const auto top = [&](QWidget *widget) { return widget->mapTo(&window, QPoint()).y(); };
    EXPECT_LT(top(action), top(navigation) + navigation->height());
    EXPECT_LT(navigation->width(), 500);

    window.resize(wideWindow - 1, 300);
    runPending();
    EXPECT_EQ(top(action), top(navigation) + navigation->height() + 12);
    EXPECT_EQ(navigation->width(), wideWindow - 1);
}

TEST(WorkspaceFilters, isActiveOnlyWhenItFiltersSomething) {
    const QList<WorkspaceFilter> filters{{"open", "Open", 3}, {"paid", "Paid", 5}};
    EXPECT_FALSE(isFilterActive(filters, "open"));
    EXPECT_FALSE(isFilterActive(filters, "all"));
    EXPECT_FALSE(isFilterActive(filters, ""));
    EXPECT_FALSE(isFilterActive({}, "paid"));
    EXPECT_TRUE(isFilterActive(filters, "paid"));
}

TEST(WorkspaceFilters, menuShowsCountsAndTellsTheKey) {
    WorkspaceFilters bar("Search invoices", "July");
    const QSignalSpy searches(&bar, &SearchBar::searchChanged), choices(&bar, &SearchBar::filterChosen);
    bar.setFilters({{"all", "All", 8}, {"paid", "Paid", 5}}, "paid");
    const QList<QAction *> entries = bar.findChild<QMenu *>()->actions();
    EXPECT_EQ(entries[1]->text(), "Paid (5)");
    EXPECT_TRUE(entries[1]->isChecked());
    entries[0]->trigger();
    EXPECT_EQ(choices, QList<QVariantList>{{"all"}});
    for (auto *button : bar.findChildren<Button *>())
        if (button->toolTip() == "Clear search") button->click();
    EXPECT_EQ(searches, QList<QVariantList>{{""}});
}

TEST(WorkspaceToolbar, isNoHigherThanItsRows) {
    QWidget page;
    auto *column = new QVBoxLayout(&page);
    auto *toolbar = new WorkspaceToolbar(new WorkspaceNavigation(views, 1), {new Button("Export")});
    column->addWidget(toolbar);
    column->addStretch();
    page.show();
    for (const int width : {1000, 400}) {
        page.resize(width, 800);
        runPending();
        EXPECT_EQ(toolbar->height(), toolbar->heightForWidth(toolbar->width())) << width;
    }
}

TEST(WorkspaceControls, pictures) {
    QWidget page;
    auto *column = new QVBoxLayout(&page);
    column->setContentsMargins(24, 24, 24, 24);
    column->setSpacing(16);
    column->addWidget(new EditorHeading({.title = "Hospitality",
                                         .subtitle = "What the artist needs backstage",
                                         .icon = AppIcon::food,
                                         .closable = true}));
    column->addWidget(
        new WorkspaceToolbar(new WorkspaceNavigation(views, 1),
                             {new Button("Export", {.kind = ButtonKind::outlined, .icon = AppIcon::download}),
                              new Button("Add Venue", {.icon = AppIcon::add})}));
    auto *filters = new WorkspaceFilters("Search venues", "Harb");
    filters->setFilters({{"all", "All", 8}, {"paid", "Confirmed", 5}}, "paid");
    column->addWidget(filters);
    column->addWidget(new EditorSearchToolbar("Search guests"));
    column->addWidget(
        new WorkspaceMetrics({{"Shows", "12", "4 confirmed", AppIcon::show},
                              {"Distance", "3,480 km", "By tour bus", AppIcon::route},
                              {"Income", "€ 18,200", "Guarantees of all confirmed shows", AppIcon::money}}));
    column->addStretch();
    screenshot("workspace", page, {{1000, 480}, {400, 640}});
    auto *menu = filters->findChild<QMenu *>();
    screenshot("workspace-menu", *menu, {menu->sizeHint()});
}

} // namespace
