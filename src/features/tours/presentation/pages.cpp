#include "features/tours/presentation/pages.h"

#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/tours/providers/navigation_providers.h"

#include <QBoxLayout>

namespace {

struct PageEntry {
    AppPage page;
    const char *title;
    const char *absence; // said in place of a page that isn't there yet
    QWidget *(*make)(const PageRequest &request) = nullptr;
};

constexpr PageEntry table[] = {
    {AppPage::Plan, "Plan", "The itinerary planner isn't part of this version."},
    {AppPage::Promote, "Promote", "Promotion isn't part of this version."},
    {AppPage::Contracts, "Contracts", "Contracts aren't part of this version."},
    {AppPage::Invoices, "Invoices", "Invoices aren't part of this version."},
    {AppPage::Settings, "Settings", "The settings page isn't part of this version."},
    {AppPage::ShowPreparation, "Show preparation", "Preparing a show isn't part of this version."},
    {AppPage::GuestList, "Guest list", "The guest list isn't part of this version."},
    {AppPage::Setlist, "Setlist", "The setlist isn't part of this version."},
    {AppPage::Rider, "Rider", "The rider isn't part of this version."},
    {AppPage::StagePlot, "Stage plot", "The stage plot isn't part of this version."},
    {AppPage::CrewSheet, "Crew sheet", "The crew sheet isn't part of this version."},
    {AppPage::PressAccreditation, "Press accreditation", "Press accreditation isn't part of this version."},
    {AppPage::MerchSheet, "Merchandise", "The merchandise sheet isn't part of this version."},
    {AppPage::AdvanceTemplates, "Advance templates", "Advance templates aren't part of this version."},
    {AppPage::AdvanceTemplateEditor, "Advance template", "Editing advance templates isn't part of this version."},
    {AppPage::DefaultTemplates, "Default templates", "Editing the default templates isn't part of this version."},
    {AppPage::ToursList, "Tours", "The list of all tours isn't part of this version."},
    {AppPage::ViewTour, "Tour overview", "The overview of a tour isn't part of this version."},
};
static_assert(std::ranges::is_sorted(table, {}, &PageEntry::page) && std::size(table) == size_t(AppPage::ViewTour) + 1);

const PageEntry &entryOf(AppPage page) { return table[size_t(page)]; }

bool liesOverWorkspace(AppPage page) { return page >= AppPage::Settings && page <= AppPage::DefaultTemplates; }

QWidget *makeAbsence(const PageEntry &entry, Scope &scope) {
    auto *page = new QWidget;
    auto *column = new QVBoxLayout(page);
    column->setContentsMargins(Space::xl, Space::xl, Space::xl, Space::xl);
    column->setSpacing(Space::l);
    column->addStretch();
    column->addWidget(new IconLabel(AppIcon::pending, {.color = &AppTheme::hint, .size = 40}), 0, Qt::AlignHCenter);
    column->addWidget(new TextLabel(entry.absence, {.color = &AppTheme::hint, .alignment = Qt::AlignCenter}));
    if (liesOverWorkspace(entry.page)) {
        auto *back = new Button("Back", {.kind = ButtonKind::outlined, .icon = AppIcon::arrowBack});
        column->addWidget(back, 0, Qt::AlignHCenter);
        QObject::connect(back, &Button::clicked, page, [&scope] { goBack(scope); });
    }
    column->addStretch();
    return page;
}

} // namespace

QWidget *makePage(AppPage page, const PageRequest &request) {
    const PageEntry &entry = entryOf(page);
    return entry.make ? entry.make(request) : makeAbsence(entry, request.scope);
}

Task<> openPage(QWidget *context, AppPage page, PageRequest request) {
    auto *back = new IconButton(AppIcon::arrowBack, "Back");
    const AppDialogOptions options{.title = entryOf(page).title,
                                   .leading = back,
                                   .showCloseButton = false,
                                   .fullScreen = true,
                                   .contentScrolls = false};
    co_await CustomAppDialog::show<bool>(context, options, [&](auto close) {
        QObject::connect(back, &Button::clicked, back, [close] { close(); });
        return makePage(page, request);
    });
}
