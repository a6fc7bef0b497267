#pragma once
// The stage from above, with the input list beside it.
#include "features/shows/presentation/show_sheet_page.h"

struct StagePlotPage : ShowSheetPage {
    StagePlotPage(Scope &scope, const ShowDayData &show, std::function<void()> onBack = {});
};
