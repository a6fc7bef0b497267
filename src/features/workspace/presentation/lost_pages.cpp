#include "features/workspace/presentation/lost_pages.h"

#include "core/utils/formatters.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/tour_notices.h"
#include "features/tours/providers/tour_rights_provider.h"
#include "features/tours/providers/workspace_providers.h"

namespace {

void closeDialogs(Scope &scope, const QWidget *pages, CustomAppDialog::Pages wholePages) {
    if (CustomAppDialog::closeOpenedFrom(pages, wholePages))
        addTourNotice(scope, "What you had entered is kept, should the owner of the tour allow it again.");
}

QString nameOfTour(Scope &scope) {
    const auto tour = scope.read(selectedTourProvider);
    return tour ? '"' + tour->name + '"' : "this tour";
}

void rightsChanged(Scope &scope, const QWidget *pages, const TourRights &before, const TourRights &now) {
    const auto last = before.tabs.size() - 1;
    const TourTab tab = before.tabs[std::min<qsizetype>(scope.read(selectedTabIndexProvider), last)];
    scope.write(selectedTabIndexProvider, indexOfTab(now.tabs, tab)); // others may have come or gone before it

    const QStringList lost = partsLost(before, now);
    const bool onlyLooks = now.isReadOnly && !before.isReadOnly;
    if (lost.isEmpty() && !onlyLooks) return;
    if (!lost.isEmpty())
        addTourNotice(scope, "You may no longer see " + inOneLine(lost) + " of " + nameOfTour(scope) + ".");
    if (onlyLooks) addTourNotice(scope, "You may only look at " + nameOfTour(scope) + " now.");
    if (!now.views.seesItinerary) closeShows(scope);
    closeDialogs(scope, pages, now.views.seesItinerary ? CustomAppDialog::Pages::Stay : CustomAppDialog::Pages::Close);
}

} // namespace

void followRights(Scope &scope, const QString &tourId, QWidget *home, const QWidget *pages) {
    scope.listen(tourRightsProvider(tourId), home, [=, &scope](const TourRights &before, const TourRights &now) {
        if (scope.read(activeTourIdProvider) == tourId) rightsChanged(scope, pages, before, now); // else he leaves it
    });
}

void leaveIfGone(Scope &scope, const QString &tourId, const QWidget *pages) {
    const auto tours = scope.read(tourListProvider);
    const auto isOpen = [&tourId](const Shared<Tour> &tour) { return tour->id == tourId; };
    if (tourId.isEmpty() || !tours.hasValue() || std::ranges::any_of(*tours.data, isOpen)) return;
    closeShows(scope);
    closeDialogs(scope, pages, CustomAppDialog::Pages::Close);
    if (scope.read(activeTourIdProvider) == tourId) selectTour(scope, {});
}
