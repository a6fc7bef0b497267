#include "core/services/background_service.h"

#include "core/log/debug_print.h"

namespace {

const QString checkEmails = "check_emails_task";

Task<> registerPeriodic(std::shared_ptr<BackgroundTasks> tasks, QString name) {
    try {
        co_await tasks->registerPeriodic(name);
        debugPrint("[BackgroundService] Registered periodic task.");
    } catch (const std::exception &error) {
        debugPrint("[BackgroundService] Task registration failed: " + QString(error.what()));
    }
}

Task<> start(std::shared_ptr<BackgroundTasks> tasks) {
    try {
        co_await tasks->initialize(&BackgroundService::runTask);
        debugPrint("[BackgroundService] Initialized.");
    } catch (const std::exception &error) {
        debugPrint("[BackgroundService] Initialization failed: " + QString(error.what()));
        co_return;
    }
    co_await registerPeriodic(tasks, checkEmails);
}

} // namespace

Task<> BackgroundService::initialize() { return start(tasks); }

Task<> BackgroundService::registerEmailPollingTask() { return registerPeriodic(tasks, checkEmails); }

void BackgroundService::runTask(const QString &name) {
    if (name == checkEmails) debugPrint("[BackgroundService] check_emails_task executed.");
}

std::shared_ptr<BackgroundService> makeBackgroundService(Ref &ref) {
    return std::make_shared<BackgroundService>(ref.read(backgroundTasksProvider));
}
