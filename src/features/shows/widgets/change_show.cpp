#include "features/shows/widgets/change_show.h"

#include "features/shared/widgets/toasts.h"
#include "features/tours/presentation/tour_controls.h"

TourNotifier::Change changeOf(const ShowPlace &place, ShowEdit edit) {
    return [key = place.venueKey, edit = std::move(edit)](Tour tour) { return withShow(std::move(tour), key, edit); };
}

Task<bool> changeShow(Scope &scope, const QWidget *screen, const ShowPlace &place, ShowEdit edit) {
    return tellProblem(screen, scope.notifier(tourProvider(place.tourId)).change(changeOf(place, std::move(edit))));
}

void offerUndo(Scope &scope, const QWidget *screen, const ShowPlace &place, const QString &text, ShowEdit undo) {
    showSnackBar(
        {.text = text,
         .action = "Undo",
         .onAction = [&scope, place, undo = std::move(undo)] { (void)changeShow(scope, nullptr, place, undo); },
         .context = screen});
}

Shared<ShowSchedule> latestShow(Scope &scope, const ShowPlace &place) {
    const auto tour = scope.read(tourProvider(place.tourId)).value();
    return tour ? showAt(*tour, place.venueKey) : nullptr;
}
