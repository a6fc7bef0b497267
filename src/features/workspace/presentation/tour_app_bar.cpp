#include "features/workspace/presentation/tour_app_bar.h"

#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/follow_width.h"
#include "core/widgets/page_width.h"
#include "core/widgets/pill.h"
#include "core/widgets/tool_tip.h"
#include "features/navigation/presentation/open_page.h"
#include "features/tours/presentation/share_tour_dialog.h"
#include "features/workspace/presentation/sync_button.h"
#include "features/workspace/presentation/tour_tabs.h"
#include "features/workspace/presentation/tour_title.h"
#include "features/workspace/providers/tour_heading_provider.h"

#include <QBoxLayout>

namespace {

constexpr int wideHeight = 110, narrowHeight = 75;
constexpr int roomForNames = 720; // of the actions beside that of the tour

} // namespace

TourAppBar::TourAppBar(Scope &scope, const QString &tourId, std::function<void()> openSidebar, QWidget *parent)
    : QWidget(parent) {
    auto *page = new QWidget, *bar = new QWidget;
    auto *row = new QHBoxLayout(bar);
    auto *menu = new IconButton(AppIcon::menu, "Open the list of tours");
    connect(menu, &Button::clicked, this, openSidebar);
    auto *view = makeAction(AppIcon::visible, "View Tour"), *share = makeAction(AppIcon::share, "Share Tour");
    connect(view, &Button::clicked, this,
            [this, &scope, tourId] { (void)openPage(this, AppPage::ViewTour, {.scope = scope, .tourId = tourId}); });
    connect(share, &Button::clicked, this,
            [share, &scope, tourId] { (void)showShareTourDialog(share, scope, tourId); });
    auto *badge = new QWidget;
    auto *completed = new Pill("Completed", {.icon = AppIcon::checkCircle});
    (new QHBoxLayout(badge))->addWidget(completed);
    auto *tabs = new TourTabs(scope, tourId);

    row->addWidget(menu);
    row->addWidget(new TourTitle(scope, tourId), 1);
    row->addWidget(view);
    row->addWidget(share);
    row->addWidget(new SyncButton(scope, tourId));
    row->addWidget(badge);
    auto *column = new QVBoxLayout(page);
    column->addWidget(bar);
    auto *tabRow = new QHBoxLayout;
    tabRow->setContentsMargins(Space::page, 0, Space::page, 0);
    tabRow->addWidget(tabs);
    tabRow->addStretch();
    column->addLayout(tabRow);
    setLayout(inPageWidth(page));

    followWidth(this, [=, this](bool wide) {
        isWide = wide;
        bar->setMinimumHeight(wide ? wideHeight : narrowHeight);
        row->setContentsMargins(wide ? Space::page : Space::s, 0, wide ? Space::l : Space::s, 0);
        row->setSpacing(wide ? Space::s : 0);
        column->setContentsMargins(0, 0, 0, wide ? Space::xs : 0);
        menu->setVisible(!wide);
        tabs->setVisible(wide);
        badge->setVisible(wide); // a narrow bar has it below the name
        fitActions();
    });
    scope.watch(tourHeadingProvider, completed, [badge, completed](const TourHeading &heading) {
        completed->setVisible(heading.isCompleted);
        const int toCards = heading.isCompleted ? Space::page - Space::l : 0; // a button has room around its icon
        badge->layout()->setContentsMargins(0, 0, toCards, 0);
    });
}

Button *TourAppBar::makeAction(AppIcon icon, const QString &name) {
    actions << new Button({}, {.icon = icon});
    actions.last()->setAccessibleName(name);
    return actions.last();
}

void TourAppBar::fitActions() {
    const bool areNamed = isWide && width() >= scaled(roomForNames);
    for (Button *action : std::as_const(actions)) {
        const QString name = action->accessibleName();
        ButtonLook look = action->look();
        look.kind = areNamed ? ButtonKind::text : ButtonKind::icon;
        action->setLook(look);
        action->setText(areNamed ? name : QString());
        setPlainToolTip(action, areNamed ? QString() : name);
    }
}

void TourAppBar::resizeEvent(QResizeEvent *) { fitActions(); }
