#include "features/workspace/presentation/open_tour.h"

#include "core/widgets/divider.h"
#include "core/widgets/follow_width.h"
#include "core/widgets/page_width.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/tours/providers/tour_rights_provider.h"
#include "features/workspace/presentation/bottom_tab_bar.h"
#include "features/workspace/presentation/tour_app_bar.h"
#include "features/workspace/presentation/tour_detail_page.h"

#include <QBoxLayout>

OpenTour::OpenTour(Scope &scope, const QString &tourId, std::function<void()> openSidebar, QWidget *parent)
    : QWidget(parent) {
    auto *body = new TourDetailPage(scope, tourId);
    auto *bottomTabs = new BottomTabBar(scope, tourId);
    auto *column = new QVBoxLayout(this);
    column->addWidget(new TourAppBar(scope, tourId, std::move(openSidebar)));
    column->addWidget(new Divider);
    column->addLayout(inPageWidth(body), 1);
    column->addWidget(bottomTabs);

    scope.watch(tourRightsProvider(tourId), this, [&scope](const TourRights &rights) {
        const int last = int(rights.tabs.size()) - 1;
        scope.write(selectedTabIndexProvider, std::min(scope.read(selectedTabIndexProvider), last));
    });

    followWidth(this, [bottomTabs](bool wide) { bottomTabs->setVisible(!wide); });
}
