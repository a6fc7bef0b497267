#include "features/workspace/presentation/tour_detail_page.h"

#include "features/navigation/providers/navigation_providers.h"
#include "features/navigation/providers/page_table.h"
#include "features/tours/providers/tour_rights_provider.h"

#include <QApplication>
#include <QBoxLayout>

TourDetailPage::TourDetailPage(Scope &scope, const QString &tourId, QWidget *parent)
    : QWidget(parent), scope(scope), tourId(tourId) {
    new QVBoxLayout(this);
    scope.watch(selectedTabProvider(tourId), this, [this](TourTab tab) { showTab(tab); });
    scope.watch(tourRightsProvider(tourId), this, [this](const TourRights &rights) {
        for (const TourTab tab : pages.keys())
            if (!rights.tabs.contains(tab)) closeTab(tab);
    });
}

void TourDetailPage::closeTab(TourTab tab) {
    QWidget *page = pages.take(tab);
    page->hide();
    page->deleteLater(); // something in it may be at work
}

void TourDetailPage::showTab(TourTab tab) {
    if (!pages.contains(tab)) {
        pages[tab] = scope.read(pageTableProvider)->tabs[tab](scope, tourId);
        layout()->addWidget(pages[tab]);
    }
    const bool hadFocus = isAncestorOf(QApplication::focusWidget());
    for (auto page = pages.begin(); page != pages.end(); ++page) page.value()->setVisible(page.key() == tab);
    if (hadFocus) pages[tab]->setFocus();
}
