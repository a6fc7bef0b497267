#pragma once
// A change of a tour that can be taken back by one tap. What others have changed again by then stays.
//     const UndoableChange change(mark, &withContactsBack);
//     if (co_await changeShows(scope, screen, tourId, change)) change.offerUndo(scope, screen, tourId, {.text = ...});
#include "features/shared/widgets/toasts.h"
#include "features/tours/providers/tour_notifier.h"

class UndoableChange {
public:
    // Is also given the tour as the change found it, and as that left it.
    using TakeBack = std::function<Tour(Tour latest, const Tour &before, const Tour &after)>;
    UndoableChange(TourNotifier::Change change, TakeBack takeBack);

    operator TourNotifier::Change() const;
    const Tour &before() const { return tours->before; }
    const Tour &after() const { return tours->after; }
    bool hadEffect() const { return before() != after(); }
    void offerUndo(Scope &scope, QWidget *screen, const QString &tourId, SnackBar message) const;

private:
    struct Tours {
        Tour before, after;
    };
    const TourNotifier::Change change;
    const TakeBack takeBack;
    const std::shared_ptr<Tours> tours = std::make_shared<Tours>();
};
