#include "features/tour_setup/application/tour_generation.h"

#include "core/log/debug_print.h"
#include "features/tour_setup/application/generation_run.h"
#include "features/tours/providers/background_tour_provider.h"

namespace {

constexpr StateProvider<std::shared_ptr<GenerationRun>> latestRun;

} // namespace

bool startTourGeneration(Scope &scope, const WizardTourData &answers) {
    if (scope.read(backgroundTourProvider).isGenerating) {
        debugPrint("[Wizard] Already processing/creating, ignoring duplicate call");
        return false;
    }
    const auto run = std::make_shared<GenerationRun>(scope, answers);
    scope.write(latestRun, run);
    run->begin();
    return true;
}

Task<QString> cancelProcessing(Scope &scope) {
    const auto run = scope.read(latestRun);
    BackgroundTourNotifier &state = scope.notifier(backgroundTourProvider);
    state.cancelGeneration();
    state.clear();
    if (!run) co_return {};
    co_return co_await run->discard();
}
