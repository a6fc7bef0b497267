#include "features/tour_setup/application/tour_generation.h"

#include "core/log/debug_print.h"
#include "features/tour_setup/application/generation_run.h"
#include "features/tours/providers/background_tour_provider.h"

namespace {

constexpr StateProvider<int> runsBegun;

GenerationRun &latestRun(Scope &scope) {
    return scope.notifier(generationRunProvider(QString::number(scope.read(runsBegun))));
}

} // namespace

bool startTourGeneration(Scope &scope, const WizardTourData &answers) {
    if (scope.read(backgroundTourProvider).isGenerating) {
        debugPrint("[Wizard] Already processing/creating, ignoring duplicate call");
        return false;
    }
    scope.write(runsBegun, scope.read(runsBegun) + 1);
    latestRun(scope).begin(answers);
    return true;
}

WizardTourData latestAnswers(Scope &scope) { return latestRun(scope).wishes(); }

Task<QString> cancelProcessing(Scope &scope) {
    BackgroundTourNotifier &state = scope.notifier(backgroundTourProvider);
    state.cancelGeneration();
    state.clear();
    return latestRun(scope).discard();
}
