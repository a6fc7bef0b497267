#pragma once
// Every change that a sheet makes goes through these:
//     if (co_await changeShow(scope, this, place, [](ShowSchedule &show) { show.guestList.clear(); })) ...
#include "features/shows/domain/prepared_show.h"
#include "features/tours/providers/tour_notifier.h"

class QWidget;

struct ShowPlace { // where the schedule of a show lies
    QString tourId, venueKey;
};

TourNotifier::Change changeOf(const ShowPlace &place, ShowEdit edit);

// Whether it was stored. If not, the user is told why, also when the screen that began it is gone.
Task<bool> changeShow(Scope &scope, const QWidget *screen, const ShowPlace &place, ShowEdit edit);

// A message whose button takes the change back.
void offerUndo(Scope &scope, const QWidget *screen, const ShowPlace &place, const QString &text, ShowEdit undo);

Shared<ShowSchedule> latestShow(Scope &scope, const ShowPlace &place); // none when it is no longer confirmed
