#include "core/platform/background_tasks.h"

#include "core/platform/platform_error.h"

namespace {

class NoBackgroundTasks final : public BackgroundTasks {
public:
    Task<> initialize(std::function<void(QString)>) override { return refuse(); }
    Task<> registerPeriodic(QString) override { return refuse(); }

private:
    static Task<> refuse() {
        const Answer<void> answer;
        answer.fail(std::make_exception_ptr(PlatformError("this desktop runs no tasks for closed programs")));
        return answer.task();
    }
};

} // namespace

std::shared_ptr<BackgroundTasks> systemBackgroundTasks(Ref &) { return std::make_shared<NoBackgroundTasks>(); }
