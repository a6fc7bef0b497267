#pragma once
// The sheets of a show that are lists. Each can be opened by itself, or stands among the others in ShowPreparationTabsPage.
#include "features/shows/presentation/show_sheet_page.h"

using OnBack = std::function<void()>;

struct GuestListPage : ShowSheetPage {
    GuestListPage(Scope &scope, const ShowDayData &show, OnBack onBack = {});
};
struct SetlistPage : ShowSheetPage {
    SetlistPage(Scope &scope, const ShowDayData &show, OnBack onBack = {});
};
struct RiderPage : ShowSheetPage {
    RiderPage(Scope &scope, const ShowDayData &show, OnBack onBack = {});
};
struct CrewSheetPage : ShowSheetPage {
    CrewSheetPage(Scope &scope, const ShowDayData &show, OnBack onBack = {});
};
struct PressAccreditationPage : ShowSheetPage {
    PressAccreditationPage(Scope &scope, const ShowDayData &show, OnBack onBack = {});
};
struct MerchSheetPage : ShowSheetPage {
    MerchSheetPage(Scope &scope, const ShowDayData &show, OnBack onBack = {});
};
