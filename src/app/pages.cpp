#include "app/pages.h"

#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"
#include "features/contracts/presentation/contracts_tab_page.h"
#include "features/invoices/presentation/invoice_tab_page.h"
#include "features/mail/presentation/venue_messages_screen.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/planner/presentation/plan_tab_page.h"
#include "features/promotion/presentation/promote_tab_page.h"
#include "features/tour_setup/presentation/contact_venues_wizard.h"
#include "features/workspace/presentation/narrow_bars.h"

#include <QBoxLayout>

namespace {

// In place of a page that isn't there yet. One that lies over the open tour has a way back.
QWidget *makeAbsence(const char *text, Scope *scope = nullptr) {
    auto *page = new QWidget;
    auto *column = new QVBoxLayout(page);
    column->setContentsMargins(Space::xl, Space::xl, Space::xl, Space::xl);
    column->setSpacing(Space::l);
    column->addStretch();
    column->addWidget(new IconLabel(AppIcon::pending, {.color = &AppTheme::hint, .size = 40}), 0, Qt::AlignHCenter);
    column->addWidget(new TextLabel(text, {.color = &AppTheme::hint, .alignment = Qt::AlignCenter}));
    if (scope) {
        auto *back = new Button("Back", {.kind = ButtonKind::outlined, .icon = AppIcon::arrowBack});
        column->addWidget(back, 0, Qt::AlignHCenter);
        QObject::connect(back, &Button::clicked, page, [scope] { goBack(*scope); });
    }
    column->addStretch();
    return page;
}

auto absent(const char *text) {
    return [text](auto &&...) { return makeAbsence(text); };
}
auto absentOverTour(const char *text) {
    return [text](Scope &scope, auto &&) { return makeAbsence(text, &scope); };
}

QWidget *makeSettings(Scope &scope, bool) {
    return withBar(makeSettingsBar(scope), makeAbsence("The settings page isn't part of this version.", &scope));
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
                pageOverTour(showPreparationDataProvider,
                             absentOverTour("Preparing a show isn't part of this version.")),
                pageOverTour(guestListDataProvider, absentOverTour("The guest list isn't part of this version.")),
                pageOverTour(setlistDataProvider, absentOverTour("The setlist isn't part of this version.")),
                pageOverTour(riderDataProvider, absentOverTour("The rider isn't part of this version.")),
                pageOverTour(stagePlotDataProvider, absentOverTour("The stage plot isn't part of this version.")),
                pageOverTour(crewSheetDataProvider, absentOverTour("The crew sheet isn't part of this version.")),
                pageOverTour(pressAccreditationDataProvider,
                             absentOverTour("Press accreditation isn't part of this version.")),
                pageOverTour(merchSheetDataProvider,
                             absentOverTour("The merchandise sheet isn't part of this version.")),
                pageOverTour(advanceTemplatesListVisibleProvider,
                             absentOverTour("Advance templates aren't part of this version.")),
                pageOverTour(advanceTemplateEditorVisibleProvider,
                             absentOverTour("Editing advance templates isn't part of this version.")),
                pageOverTour(defaultTemplatesScreenVisibleProvider,
                             absentOverTour("Editing the default templates isn't part of this version.")),
            },
        .overWindow =
            {
                {AppPage::ToursList, {"Tours", absent("The list of all tours isn't part of this version.")}},
                {AppPage::ViewTour, {"Tour overview", absent("The overview of a tour isn't part of this version.")}},
                {AppPage::VenueMessages, venueMessagesPage()},
            },
    };
}
