#pragma once
// The services that the user's desktop offers to programs.
#include "core/async/task.h"
#include "core/platform/platform_error.h"

#include <QVariantList>

#include <chrono>

struct BusMethod {
    const char *service, *path, *interface, *name;
};

struct NoAnswer : PlatformError { // of a service that is there
    using PlatformError::PlatformError;
};

// The values of the answer; fails with PlatformError, also when there is no desktop or when it doesn't answer.
Task<QVariantList> callSessionBus(BusMethod method, const QVariantList &arguments,
                                  std::chrono::milliseconds patience = std::chrono::seconds(5));
