#pragma once
// While a tour is open, its owner may take rights from a guest, or the tour itself. What he may no longer see closes then,
// the dialogs over it included, and he is told. What he had entered there waits for him, should he be allowed again.
#include "core/state/scope.h"

class QWidget;

// home shows the tour; pages hold it and what lies over it.
void followRights(Scope &scope, const QString &tourId, QWidget *home, const QWidget *pages);

// The open tour isn't in the list any more: it was deleted elsewhere, or isn't shared with him now.
void leaveIfGone(Scope &scope, const QString &tourId, const QWidget *pages);

// Its owner has deleted a tour in which the user had written something that was never sent: he is led to it.
void tellOfDeletedTours(Scope &scope, QWidget *pages);
