#include "features/tours/presentation/main_scaffold.h"

#include "core/log/debug_print.h"
#include "core/services/notification_service.h"
#include "core/theme/measures.h"
#include "core/widgets/drawer.h"
#include "core/widgets/follow_width.h"
#include "core/widgets/page_stack.h"
#include "core/widgets/shown_window.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/shared/widgets/confirmation_dialog.h"
#include "features/shared/widgets/notification_permission.h"
#include "features/tours/domain/sidebar_width.h"
#include "features/tours/presentation/custom_sidebar.h"
#include "features/tours/presentation/narrow_bars.h"
#include "features/tours/presentation/offline_banner.h"
#include "features/tours/presentation/pages.h"
#include "features/tours/presentation/sidebar_handle.h"
#include "features/tours/presentation/tour_notes_dialog.h"
#include "features/tours/presentation/tour_workspace.h"
#include "features/tours/presentation/welcome_screen.h"
#include "features/tours/providers/navigation_providers.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/tour_rights_provider.h"

#include <QBoxLayout>
#include <QMouseEvent>
#include <QShortcut>

namespace {

constexpr int home = 0; // below all pages

QWidget *inColumn(QWidget *top, QWidget *rest) {
    auto *page = new QWidget;
    auto *column = new QVBoxLayout(page);
    column->setContentsMargins(0, 0, 0, 0);
    column->addWidget(top);
    column->addWidget(rest, 1);
    return page;
}

} // namespace

MainScaffold::MainScaffold(Scope &scope, QWidget *parent)
    : QWidget(parent),
      scope(scope),
      sidebar(new CustomSidebar(scope, [this] { toggleSidebar(); })),
      handle(new SidebarHandle(scope)),
      pages(new PageStack),
      drawer(new Drawer(this)),
      row(new QHBoxLayout) {
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->addLayout(row, 1);
    column->addWidget(new OfflineBanner(scope));
    row->addWidget(handle);
    row->addWidget(pages, 1);
    followWidth(this, [this](bool wide) { setWide(wide); });
    followPages();
    followRequests();
    connect(new QShortcut(QKeySequence::Back, this), &QShortcut::activated, this, [this] { goBack(this->scope); });
}

// ---- The sidebar ----

void MainScaffold::setWide(bool wide) {
    isWide = wide;
    if (wide) {
        drawer->hide();
        row->insertWidget(0, sidebar);
    } else {
        drawer->hold(sidebar);
    }
    fitSidebar();
}

void MainScaffold::fitSidebar() {
    using Form = CustomSidebar::Form;
    sidebar->setForm(!isWide ? Form::Drawer : isSidebarExtended ? Form::Extended : Form::Collapsed);
    handle->setVisible(isWide && isSidebarExtended);
}

void MainScaffold::toggleSidebar() {
    if (!isWide) return drawer->close();
    isSidebarExtended = !isSidebarExtended;
    fitSidebar();
}

void MainScaffold::resizeEvent(QResizeEvent *) {
    if (width() < wideWindow) return; // also for a moment when the window has just become wide
    const double widest = SidebarWidth::widest(width());
    scope.write(sidebarWidthProvider, std::min(scope.read(sidebarWidthProvider), widest));
}

// ---- What is shown beside it ----

void MainScaffold::followPages() {
    scope.watch(selectedTourProvider, this,
                [this](const Shared<Tour> &tour) { showHome(tour ? tour->id : QString()); });

    constexpr std::pair<AppPage, const ShowDayProvider *> sheets[] = {
        {AppPage::ShowPreparation, &showPreparationDataProvider},
        {AppPage::GuestList, &guestListDataProvider},
        {AppPage::Setlist, &setlistDataProvider},
        {AppPage::Rider, &riderDataProvider},
        {AppPage::StagePlot, &stagePlotDataProvider},
        {AppPage::CrewSheet, &crewSheetDataProvider},
        {AppPage::PressAccreditation, &pressAccreditationDataProvider},
        {AppPage::MerchSheet, &merchSheetDataProvider},
    };
    for (const auto &[page, provider] : sheets)
        scope.watch(*provider, this, [this, page](const std::optional<ShowDayData> &show) {
            pages->setPage(int(page), show ? makePage(page, {.scope = scope, .show = show}) : nullptr);
        });

    constexpr std::pair<AppPage, const StateProvider<bool> *> others[] = {
        {AppPage::AdvanceTemplates, &advanceTemplatesListVisibleProvider},
        {AppPage::AdvanceTemplateEditor, &advanceTemplateEditorVisibleProvider},
        {AppPage::DefaultTemplates, &defaultTemplatesScreenVisibleProvider},
    };
    for (const auto &[page, provider] : others)
        scope.watch(*provider, this, [this, page](bool isShown) {
            const PageRequest request{.scope = scope, .form = scope.read(advanceTemplateEditorDataProvider)};
            pages->setPage(int(page), isShown ? makePage(page, request) : nullptr);
        });
    scope.watch(settingsScreenVisibleProvider, this, [this](bool isShown) {
        constexpr AppPage page = AppPage::Settings;
        pages->setPage(int(page),
                       isShown ? inColumn(makeSettingsBar(scope), makePage(page, {.scope = scope})) : nullptr);
    });
}

void MainScaffold::showHome(const QString &tourId) {
    if (pages->page(home) && tourId == shownTourId) return;
    shownTourId = tourId;
    const auto openSidebar = [this] { drawer->open(); };
    pages->setPage(home, tourId.isEmpty() ? inColumn(makeDashboardBar(scope, openSidebar), new WelcomeScreen(scope))
                                          : new TourWorkspace(scope, tourId, openSidebar));
}

void MainScaffold::mousePressEvent(QMouseEvent *event) {
    if (event->button() == Qt::BackButton) goBack(scope);
}

// ---- What others ask of it ----

void MainScaffold::followRequests() {
    scope.listen(signedInUserIdProvider, this, [this](auto &&...) { showDashboard(scope); });
    scope.watch(rightsReportProvider, this, [](const QStringList &lines) {
        for (const QString &line : lines) debugPrint("[MainScaffold] " + line);
    });
    scope.listen(requestNotificationPermissionProvider, this, [this](bool, bool isRequested) {
        if (isRequested) (void)offerNotifications();
    });
    connect(scope.read(notificationServiceProvider).get(), &NotificationService::notificationClicked, this,
            &MainScaffold::notificationClicked);
}

Task<> MainScaffold::offerNotifications() {
    scope.write(requestNotificationPermissionProvider, false);
    if (!co_await showConfirmationDialog(
            this, "Enable Notifications?",
            "Would you like to enable notifications for this tour? You can change this later in settings.", "Enable"))
        co_return;
    co_await triggerNotificationPermissionFlow(this, scope);
}

void MainScaffold::notificationClicked(const QString &payload) {
    bringToFront(window());
    const QStringList parts = payload.split('|');
    if (parts.value(0) != "reminder" || parts.value(1).isEmpty()) return;
    selectTour(scope, parts[1]);
    if (scope.read(selectedTourProvider))
        (void)TourNotesDialog::show(scope, this, parts[1], TourNotesDialog::Reminders);
}
