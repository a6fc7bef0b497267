#pragma once
#include "core/async/task.h"

#include <QString>

class QWidget;

// Whether the work succeeded. If not, a red snack bar says why, also when the screen that began it is gone.
//     if (co_await tellFailure(this, settings.addArtist(artist))) showList();
Task<bool> tellFailure(const QWidget *screen, Task<> work, QString complaint = "Your changes could not be saved: ");
// The same for work that the user may cancel: false then, too, without a word.
Task<bool> tellFailure(const QWidget *screen, Task<bool> work, QString complaint);
