#pragma once
#include "core/platform/background_tasks.h"

// The application's tasks in the background. That a system has none for it is no reason not to start.
class BackgroundService {
public:
    explicit BackgroundService(std::shared_ptr<BackgroundTasks> tasks) : tasks(std::move(tasks)) {}
    Task<> initialize();                      // never fails
    Task<> registerEmailPollingTask();        // never fails
    static void runTask(const QString &name); // for those that are due

private:
    const std::shared_ptr<BackgroundTasks> tasks;
};

std::shared_ptr<BackgroundService> makeBackgroundService(Ref &ref);
inline constexpr Service<BackgroundService> backgroundServiceProvider{&makeBackgroundService};
