#include "features/tours/presentation/tour_app_bar.h"

#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/follow_width.h"
#include "core/widgets/text_label.h"
#include "features/tours/providers/navigation_providers.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/tour_rights_provider.h"

#include <QBoxLayout>
#include <QTabBar>

namespace {

QTabBar *makeTabs(Scope &scope, const QString &tourId) {
    auto *tabs = new QTabBar;
    tabs->setDrawBase(false);
    tabs->setElideMode(Qt::ElideNone);
    scope.watch(tourRightsProvider(tourId), tabs, [&scope, tabs](const TourRights &rights) {
        const QSignalBlocker building(tabs);
        while (tabs->count()) tabs->removeTab(0);
        for (const WorkspaceTab tab : rights.tabs) tabs->addTab(nameOf(tab));
        tabs->setCurrentIndex(scope.read(selectedTabIndexProvider));
    });
    scope.watch(selectedTabIndexProvider, tabs, [tabs](int index) { tabs->setCurrentIndex(index); });
    QObject::connect(tabs, &QTabBar::currentChanged, tabs,
                     [&scope](int index) { scope.write(selectedTabIndexProvider, index); });
    return tabs;
}

} // namespace

TourAppBar::TourAppBar(Scope &scope, const QString &tourId, std::function<void()> openSidebar, QWidget *parent)
    : QWidget(parent) {
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(Space::xl, Space::l, Space::xl, 0);
    auto *row = new QHBoxLayout;
    column->addLayout(row);
    auto *menu = new IconButton(AppIcon::menu, "Open the list of tours");
    connect(menu, &Button::clicked, this, openSidebar);
    auto *name = new TextLabel({}, {.role = TextRole::headlineSmall, .maxLines = 1});
    row->addWidget(menu);
    row->addWidget(name, 1);
    scope.watch(selectedTourProvider, this, [name](const Shared<Tour> &tour) {
        if (tour) name->setText(tour->name);
    });
    auto *tabs = makeTabs(scope, tourId);
    column->addSpacing(Space::s);
    column->addWidget(tabs, 0, Qt::AlignLeft);
    followWidth(this, [menu, tabs](bool wide) {
        menu->setVisible(!wide);
        tabs->setVisible(wide);
    });
}
