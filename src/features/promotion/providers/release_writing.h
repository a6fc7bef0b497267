#pragma once
// Has a press release written and stores it with the tour. It goes on whatever is shown meanwhile; releaseWorkProvider
// tells how far it is, what went wrong, and stops it.
#include "core/async/task.h"
#include "features/promotion/domain/release_order.h"
#include "features/work/providers/long_work.h"

// Whether there is a new one. Only one is written at a time.
Task<bool> generatePressRelease(Scope &scope, QString tourId, ReleaseOrder order);

inline constexpr NotifierFamily<LongWork> releaseWorkProvider; // by tour id
