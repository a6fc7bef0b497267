#include "features/itinerary/widgets/undoable_change.h"

#include "features/itinerary/widgets/itinerary_actions.h"
#include "features/tours/presentation/tour_controls.h"

#include <QPointer>

namespace {

Task<> undo(Scope &scope, QPointer<QWidget> screen, QString tourId, TourNotifier::Change takeBack) {
    const auto tour = scope.read(tourProvider(tourId)).value();
    if (!tour) { // its page is closed by now
        co_await tellProblem(screen, scope.notifier(tourProvider(tourId)).change(takeBack));
    } else if (takeBack(*tour) == *tour) {
        ToastHelper::showErrorToast(screen, "This has been changed again since, and stays as it is.");
    } else {
        co_await changeShows(scope, screen, tourId, takeBack);
    }
}

} // namespace

UndoableChange::UndoableChange(TourNotifier::Change change, TakeBack takeBack)
    : change(std::move(change)), takeBack(std::move(takeBack)) {}

UndoableChange::operator TourNotifier::Change() const {
    return [change = change, tours = tours](Tour latest) {
        tours->before = latest;
        tours->after = change(std::move(latest));
        return tours->after;
    };
}

void UndoableChange::offerUndo(Scope &scope, QWidget *screen, const QString &tourId, SnackBar message) const {
    const auto change = [takeBack = takeBack, tours = tours](Tour latest) {
        return takeBack(std::move(latest), tours->before, tours->after);
    };
    message.action = "Undo";
    message.onAction = [&scope, tourId, change, screen = QPointer(screen)] {
        (void)undo(scope, screen, tourId, change);
    };
    message.context = screen;
    showSnackBar(message);
}
