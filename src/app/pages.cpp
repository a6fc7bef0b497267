#include "app/pages.h"

#include "app/settings_screen.h"
#include "features/contracts/presentation/contracts_tab_page.h"
#include "features/invoices/presentation/invoice_tab_page.h"
#include "features/mail/presentation/venue_messages_screen.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/planner/presentation/plan_tab_page.h"
#include "features/promotion/presentation/promote_tab_page.h"
#include "features/settings/presentation/advance_template_editor_screen.h"
#include "features/settings/presentation/advance_templates_list_screen.h"
#include "features/settings/presentation/default_templates_screen.h"
#include "features/shows/presentation/sheet_pages.h"
#include "features/shows/presentation/show_preparation_tabs_page.h"
#include "features/shows/presentation/stage_plot_page.h"
#include "features/tour_overview/presentation/tours_list_page.h"
#include "features/tour_overview/presentation/view_tour_page.h"
#include "features/tour_setup/presentation/contact_venues_wizard.h"
#include "features/workspace/presentation/narrow_bars.h"

namespace {

template<class Page> QWidget *makePage(Scope &scope, bool) { return new Page(scope); }

QWidget *makeSettings(Scope &scope, bool) { return withBar(makeSettingsBar(scope), new SettingsScreen(scope)); }

// Who leaves it is back at the day from which he came.
template<class Page> PageOverTour sheetOverTour(const ShowDayProvider &provider) {
    PageOverTour page = pageOverTour(provider, [&provider](Scope &scope, const std::optional<ShowDayData> &show) {
        return new Page(scope, *show, [&scope, &provider, item = show->item] {
            scope.write(provider, {});
            scope.write(reOpenPrepareMenuShowItemProvider, item);
        });
    });
    page.showsTour = true;
    return page;
}

} // namespace

PageTable pageTable() {
    return {
        .tabs =
            {
                {TourTab::Plan,
                 [](Scope &scope, const QString &tourId) { return new PlanTabPage(scope, tourId, &contactVenues); }},
                {TourTab::Promote,
                 [](Scope &scope, const QString &tourId) { return new PromoteTabPage(scope, tourId); }},
                {TourTab::Contracts,
                 [](Scope &scope, const QString &tourId) { return new ContractsTabPage(scope, tourId); }},
                {TourTab::Invoices,
                 [](Scope &scope, const QString &tourId) { return new InvoiceTabPage(scope, tourId); }},
            },
        .overTour =
            {
                pageOverTour(settingsScreenVisibleProvider, makeSettings),
                sheetOverTour<ShowPreparationTabsPage>(showPreparationDataProvider),
                sheetOverTour<GuestListPage>(guestListDataProvider),
                sheetOverTour<SetlistPage>(setlistDataProvider),
                sheetOverTour<RiderPage>(riderDataProvider),
                sheetOverTour<StagePlotPage>(stagePlotDataProvider),
                sheetOverTour<CrewSheetPage>(crewSheetDataProvider),
                sheetOverTour<PressAccreditationPage>(pressAccreditationDataProvider),
                sheetOverTour<MerchSheetPage>(merchSheetDataProvider),
                pageOverTour(advanceTemplatesListVisibleProvider, makePage<AdvanceTemplatesListScreen>),
                pageOverTour(advanceTemplateEditorVisibleProvider, makePage<AdvanceTemplateEditorScreen>),
                pageOverTour(defaultTemplatesScreenVisibleProvider, makePage<DefaultTemplatesScreen>),
            },
        .overWindow =
            {
                {AppPage::ToursList, toursListPage()},
                {AppPage::ViewTour, viewTourPage()},
                {AppPage::VenueMessages, venueMessagesPage()},
                {AppPage::ShowPreparation,
                 {"Show preparation",
                  [](const WindowPageRequest &request) {
                      return new ShowPreparationTabsPage(request.scope, *request.show);
                  }}},
            },
    };
}
