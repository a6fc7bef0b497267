#pragma once
// What the controls that change a tour have in common.
#include "features/tours/domain/tour_rights.h"
#include "features/tours/providers/tour_outcome.h"

class QWidget;

// Out of reach while the signed-in user may only look at the tour.
QWidget *guarded(Scope &scope, const QString &tourId, QWidget *control);

// Hidden meanwhile: a control that only changes things and shows nothing.
QWidget *forEditors(Scope &scope, const QString &tourId, QWidget *control);

// The page for those who have the right, for others why they don't see it.
QWidget *permitted(Scope &scope, const QString &tourId, bool ViewRights::*right, QWidget *page, const QString &refusal);
QWidget *forThoseWhoSeeItinerary(Scope &scope, const QString &tourId, QWidget *page);

// In the place of an empty list. The advice is for those who can follow it.
QWidget *emptyHint(Scope &scope, const QString &tourId, const QString &absence, const QString &advice);

// For dialogs that change a tour: the right may have been taken while they were open. Tells the user, and gives whether
// it was.
bool tellIfReadOnly(Scope &scope, const QString &tourId, const QWidget *screen);

// Whether a change was stored. If not, a red snack bar says why, also when the screen that began it is gone.
Task<bool> tellProblem(const QWidget *screen, Task<TourOutcome> change);
