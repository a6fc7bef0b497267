#include "features/workspace/presentation/welcome_screen.h"

#include "core/log/debug_print.h"
#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/follow_width.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/page_width.h"
#include "core/widgets/scroll_view.h"
#include "core/widgets/spinner.h"
#include "core/widgets/text_label.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/shared/widgets/alert_dialog.h"
#include "features/tour_setup/presentation/tour_setup.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/tour_rights_provider.h"
#include "features/workspace/presentation/dashboard_page.h"
#include "features/workspace/presentation/first_tour_card.h"
#include "features/workspace/presentation/guest_toggle_button.h"
#include "features/workspace/providers/dashboard_provider.h"
#include "features/workspace/providers/sidebar_providers.h"

#include <QBoxLayout>

namespace {

QWidget *inMiddle(std::initializer_list<QWidget *> parts) {
    auto *view = new QWidget;
    auto *column = new QVBoxLayout(view);
    column->setSpacing(Space::m);
    column->addStretch();
    for (QWidget *part : parts) {
        const bool isText = qobject_cast<TextLabel *>(part); // it may wrap
        column->addWidget(part, 0, isText ? Qt::Alignment() : Qt::AlignHCenter);
    }
    column->addStretch();
    return view;
}

QWidget *makeLoading() {
    auto *spinner = new Spinner(32);
    spinner->setAccessibleName("Loading tours");
    return inMiddle({spinner, new TextLabel("Loading your tours…", {.alignment = Qt::AlignCenter})});
}

} // namespace

WelcomeScreen::WelcomeScreen(Scope &scope, QWidget *parent)
    : QWidget(parent),
      scope(scope),
      switcher(new QWidget),
      elsewhere(new TextLabel({}, {.color = &AppTheme::hint, .alignment = Qt::AlignCenter})),
      column(new QVBoxLayout) {
    auto *row = new QHBoxLayout(switcher);
    row->setContentsMargins(0, 0, 0, Space::l);
    row->addStretch();
    row->addWidget(new GuestToggleButton(scope));
    auto *page = new QWidget;
    page->setLayout(column);
    column->addWidget(switcher);
    column->addWidget(elsewhere);
    auto *content = new QWidget;
    content->setLayout(inPageWidth(page));
    auto *view = new ScrollView(content);
    view->setAccessibleName("Dashboard");
    view->openWhereLeft("dashboard of " + scope.read(signedInUserIdProvider));
    (new QVBoxLayout(this))->addWidget(view);

    followWidth(this, [this](bool wide) {
        isWide = wide;
        const int margin = wide ? Space::page : Space::l;
        column->setContentsMargins(margin, margin, margin, margin);
        showSwitcher();
    });
    scope.watch(dashboardProvider, this, [this](const Dashboard &dashboard) { showView(dashboard.view); });
    scope.watch(toursElsewhereProvider, elsewhere, [this](const QString &where) {
        elsewhere->setText(where);
        showSwitcher();
    });
    scope.watch(dashboardReportProvider, this, [](const QStringList &lines) {
        for (const QString &line : lines) debugPrint(line);
    });
}

void WelcomeScreen::showView(DashboardView now) {
    if (shown && now == view) return;
    view = now;
    if (shown) {
        column->removeWidget(shown);
        shown->hide();
        shown->deleteLater();
    }
    shown = makeView();
    column->addWidget(shown, 1);
    showSwitcher();
}

// A narrow window has it in its bar, and its list of tours is closed.
void WelcomeScreen::showSwitcher() {
    switcher->setVisible(isWide && (view == DashboardView::NoTours || view == DashboardView::Tours));
    elsewhere->setVisible(!isWide && !elsewhere->text().isEmpty());
}

QWidget *WelcomeScreen::makeView() {
    switch (view) {
    case DashboardView::Loading:
        return makeLoading();
    case DashboardView::Failed:
        return makeFailure();
    case DashboardView::NoTours:
        return makeBeginning();
    case DashboardView::Tours:
        return new DashboardPage(scope);
    }
    return nullptr;
}

QWidget *WelcomeScreen::makeBeginning() {
    auto *view = new QWidget;
    auto *row = new QHBoxLayout(view);
    row->addStretch(1);
    row->addWidget(new FirstTourCard([this] { (void)createTour(); }), 1000, Qt::AlignVCenter); // as wide as it may be
    row->addStretch(1);
    return view;
}

QWidget *WelcomeScreen::makeFailure() {
    auto *again = new Button("Try again", {.kind = ButtonKind::outlined, .icon = AppIcon::refresh});
    connect(again, &Button::clicked, this, [this] { (void)scope.notifier(tourListProvider).loadAgain(); });
    auto *reason = new TextLabel({}, {.color = &AppTheme::hint, .alignment = Qt::AlignCenter});
    scope.watch(tourListProvider, reason, [reason](const AsyncValue<TourRefs> &tours) {
        if (tours.hasError()) reason->setText(tours.error);
    });
    return inMiddle(
        {new IconLabel(AppIcon::offline, {.color = &AppTheme::hint, .size = 32}),
         new TextLabel("Unable to load your tours", {.role = TextRole::titleLarge, .alignment = Qt::AlignCenter}),
         reason, again});
}

Task<> WelcomeScreen::createTour() {
    if (!scope.read(canCreateTourProvider)) {
        co_await showAlert(this, {"Permission Denied", "You do not have permission to create tours."});
        co_return;
    }
    if (co_await startTour(this, scope)) scope.write(expandPlanTabItineraryProvider, true);
}
