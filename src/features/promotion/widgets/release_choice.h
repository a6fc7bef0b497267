#pragma once
#include "core/async/task.h"
#include "core/values/records.h"
#include "features/tours/domain/press_release.h"

class QWidget;

// Which press release goes to the media. The only one needs no question; without one the user is told. None when he
// doesn't choose.
Task<Shared<SavedPressRelease>> showPressReleaseSelectionModal(QWidget *screen,
                                                               QList<Shared<SavedPressRelease>> releases);
