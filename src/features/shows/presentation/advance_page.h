#pragma once
// What is agreed with the venue: the schedule of the day, the ticket outlets, and the venue's answers.
#include "features/shows/presentation/show_sheet_page.h"

struct AdvancePage : ShowSheetPage { // opens the segment that the data names
    AdvancePage(Scope &scope, const ShowDayData &show, std::function<void()> onBack = {});
};
