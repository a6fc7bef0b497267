#pragma once
#include "core/async/task.h"
#include "core/state/scope.h"

// Runs small tasks now and then, also while the program is closed, where the system offers that. Failures are
// PlatformErrors.
class BackgroundTasks {
public:
    virtual ~BackgroundTasks() = default;
    virtual Task<> initialize(std::function<void(QString name)> run) = 0; // run is called for each task that is due
    virtual Task<> registerPeriodic(QString name) = 0;                    // only while there is a network
};

std::shared_ptr<BackgroundTasks> systemBackgroundTasks(Ref &ref);
inline constexpr Service<BackgroundTasks> backgroundTasksProvider{&systemBackgroundTasks};
