#pragma once
// The services that the user's desktop offers to programs.
#include "core/async/task.h"

#include <QVariantList>

struct BusMethod {
    const char *service, *path, *interface, *name;
};

// The values of the answer; fails with PlatformError, also when there is no desktop or when it doesn't answer.
Task<QVariantList> callSessionBus(BusMethod method, const QVariantList &arguments);
