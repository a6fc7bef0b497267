#pragma once
#include "core/async/task.h"
#include "core/state/scope.h"

class QWidget;

// Where the user keeps the free notes and the reminders of a tour. Ready when the dialog is closed; what was being
// typed is stored first.
struct TourNotesDialog {
    enum Tab { Notes, Reminders };
    static Task<> show(Scope &scope, QWidget *context, QString tourId, Tab initialTab = Notes);
};
