#include "features/planner/presentation/venues_view.h"

#include "core/theme/measures.h"
#include "features/venues/providers/venue_summary_notifier.h"
#include "features/venues/widgets/shortlist_section.h"
#include "features/venues/widgets/venue_finder_section.h"
#include "features/venues/widgets/venue_list_section.h"

#include <QBoxLayout>

VenuesView::VenuesView(Scope &scope, QString tourId, std::function<void()> findVenues, QWidget *parent)
    : QWidget(parent), scope(scope), tourId(std::move(tourId)), findVenues(std::move(findVenues)) {}

void VenuesView::showEvent(QShowEvent *event) {
    QWidget::showEvent(event);
    if (layout()) return;
    finder = new VenueFinderSection(scope, tourId);
    results = new VenueListSection(scope, tourId);
    auto *column = new QVBoxLayout(this);
    column->setSpacing(Space::l);
    for (QWidget *section : QList<QWidget *>{finder, results, new ShortlistSection(scope, tourId, findVenues)}) {
        column->addWidget(section);
        section->show(); // the layout does it later, and who opened the view scrolls to one of them
    }
}

QWidget *VenuesView::openVenues() {
    if (!layout()) return nullptr;
    const bool hasVenues = scope.read(knowsVenuesProvider(tourId));
    if (hasVenues)
        results->showListView();
    else
        finder->expand();
    return hasVenues ? static_cast<QWidget *>(results) : finder;
}
