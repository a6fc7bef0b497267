#pragma once
// The one table of the pages that the workspace and its screens open. A page that this version doesn't have yet says so
// at its place; it joins with one line in pages.cpp.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/settings/domain/advance_template.h"
#include "features/tours/domain/show_day_data.h"
#include "features/tours/domain/tour_rights.h"
#include "features/tours/domain/tour_search.h"

class QWidget;

enum class AppPage {
    // Tabs of a tour, in the order of WorkspaceTab.
    Plan,
    Promote,
    Contracts,
    Invoices,
    // Over the workspace, from the lowest to the topmost.
    Settings,
    ShowPreparation,
    GuestList,
    Setlist,
    Rider,
    StagePlot,
    CrewSheet,
    PressAccreditation,
    MerchSheet,
    AdvanceTemplates,
    AdvanceTemplateEditor,
    DefaultTemplates,
    // Over the whole window.
    ToursList,
    ViewTour,
};

struct PageRequest { // each page takes what it needs of this
    Scope &scope;
    QString tourId = {};
    std::optional<ShowDayData> show = {};
    Shared<AdvanceTemplate> form = {}; // none for a new one
    TourStatusFilter status = TourStatusFilter::All;
};

QWidget *makePage(AppPage page, const PageRequest &request);
inline AppPage pageOf(WorkspaceTab tab) { return AppPage(tab); }

// Opens a page over the whole window; ready when the user has gone back.
Task<> openPage(QWidget *context, AppPage page, PageRequest request);
