#pragma once
// What users do with the days of an itinerary, from whichever screen: list, calendar and dialogs call the same
// functions. They ask where something would be lost, tell why something can't be done, and never fail.
//
//     (void)moveDay(scope, this, tourId, 3, 7);
//     if (co_await changeShows(scope, this, tourId, [key](Tour tour) { return withoutVenueShow(tour, key); })) close();
#include "features/itinerary/domain/itinerary_changes.h"
#include "features/tours/providers/tour_notifier.h"

class QWidget;

// Asks first when the change would delete what was prepared for a show. False when the user keeps it, or when the
// change can't be stored, which he is told.
Task<bool> changeShows(Scope &scope, QWidget *screen, QString tourId, TourNotifier::Change change);

Task<> moveDay(Scope &scope, QWidget *screen, QString tourId, qint64 day, qint64 other); // they exchange their dates
Task<> setShowConfirmed(Scope &scope, QWidget *screen, QString tourId, qint64 day, bool confirmed);
Task<> setAllShowsConfirmed(Scope &scope, QWidget *screen, QString tourId, bool confirmed);
Task<bool> setActivity(Scope &scope, QWidget *screen, QString tourId, qint64 day, QString activity);
Task<> setContacted(Scope &scope, QWidget *screen, QString tourId, QString venueKey, bool contacted);
Task<> setAllContacted(Scope &scope, QWidget *screen, QString tourId, bool contacted); // the venues of all shows
