#pragma once
// What the workspace shows: which tab of the open tour, and which full-size pages lie over it. Screens change it
// through the functions below, or open and close their own page by writing its provider. Nothing of it is stored.
#include "core/state/scope.h"
#include "features/tours/domain/show_day_data.h"
#include "features/tours/domain/tour_rights.h"

struct AdvanceTemplate;

inline constexpr StateProvider<int> selectedTabIndexProvider; // among the tabs that the open tour shows
TourTab selectedTab(Ref &ref, const QString &tourId);         // the one that is shown while this tour is open
inline constexpr DerivedFamily<TourTab> selectedTabProvider{&selectedTab};

inline constexpr StateProvider<double> sidebarWidthProvider{[] { return 280.0; }};
inline constexpr StateProvider<bool> isSidebarDraggingProvider;

// Each has its page over the open tour while it holds something; see page_table.h.
inline constexpr StateProvider<bool> settingsScreenVisibleProvider{whileWatched};
enum class SettingsCategory { account, preferences, email, templates, system };
inline constexpr StateProvider<SettingsCategory> firstSettingsCategoryProvider; // when they are opened
using ShowDayProvider = StateProvider<std::optional<ShowDayData>>;
inline constexpr ShowDayProvider showPreparationDataProvider; // all its sheets; narrow windows push a page instead
inline constexpr ShowDayProvider guestListDataProvider;
inline constexpr ShowDayProvider setlistDataProvider;
inline constexpr ShowDayProvider riderDataProvider;
inline constexpr ShowDayProvider stagePlotDataProvider;
inline constexpr ShowDayProvider crewSheetDataProvider;
inline constexpr ShowDayProvider pressAccreditationDataProvider;
inline constexpr ShowDayProvider merchSheetDataProvider;
inline constexpr StateProvider<bool> advanceTemplatesListVisibleProvider;
inline constexpr StateProvider<bool> advanceTemplateEditorVisibleProvider;
inline constexpr StateProvider<Shared<AdvanceTemplate>> advanceTemplateEditorDataProvider; // none for a new template
inline constexpr StateProvider<bool> defaultTemplatesScreenVisibleProvider;

// Requests. Whoever answers one takes it back, so follow them with listen.
inline constexpr StateProvider<Shared<ItineraryItem>> reOpenPrepareMenuShowItemProvider; // the plan tab, for this day
inline constexpr StateProvider<bool> requestNotificationPermissionProvider; // the workspace asks for notifications
inline constexpr StateProvider<bool> expandPlanTabItineraryProvider;        // the plan tab
inline constexpr StateProvider<bool> focusOpenTourProvider; // the list of tours, where the keyboard goes on

// Heights in the overview of a tour; none until it was shown first.
inline constexpr StateProvider<std::optional<double>> viewTourItineraryHeightProvider;
inline constexpr StateProvider<std::optional<double>> viewTourMapHeightProvider;

// Each of these closes the pages over the tour.
void openTour(Scope &scope, const QString &tourId, int tabIndex = 0);
void showDashboard(Scope &scope);                                                       // no tour is open
void showSettings(Scope &scope, SettingsCategory category = SettingsCategory::account); // likewise
void closeOverlays(Scope &scope);                                                       // and nothing else
void closeShows(Scope &scope); // those of them that prepare a show

void selectTour(Scope &scope, const QString &tourId); // the pages over it stay open

// Closes the topmost page, else goes to the first tab, else to the dashboard. False when there is nowhere to go.
bool goBack(Scope &scope);
