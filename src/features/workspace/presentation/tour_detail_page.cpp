#include "features/workspace/presentation/tour_detail_page.h"

#include "features/navigation/providers/navigation_providers.h"
#include "features/navigation/providers/page_table.h"

#include <QBoxLayout>

TourDetailPage::TourDetailPage(Scope &scope, const QString &tourId, QWidget *parent)
    : QWidget(parent), scope(scope), tourId(tourId) {
    new QVBoxLayout(this);
    scope.watch(selectedTabProvider(tourId), this, [this](TourTab tab) { showTab(tab); });
}

void TourDetailPage::showTab(TourTab tab) {
    if (!pages.contains(tab)) {
        pages[tab] = scope.read(pageTableProvider)->tabs[tab](scope, tourId);
        layout()->addWidget(pages[tab]);
    }
    for (auto page = pages.begin(); page != pages.end(); ++page) page.value()->setVisible(page.key() == tab);
}
