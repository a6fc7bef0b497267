#include "app/gate_screen.h"

#include "features/auth/providers/auth_state_notifier.h"
#include "features/settings/providers/settings_notifier.h"

GateScreen chooseGateScreen(Ref &ref) {
    const bool isSignedIn = ref.watch(signedInUserProvider).has_value(); // also starts the check
    if (!ref.watch(initialAuthCheckCompleted)) return GateScreen::Progress;
    if (!isSignedIn) return GateScreen::SignIn;
    if (ref.watch(isInitialSyncingProvider)) return GateScreen::Progress;

    const AsyncValue<AppSettings> settings = ref.watch(settingsProvider);
    if (!settings.data) return settings.hasError() ? GateScreen::Home : GateScreen::Progress;
    const bool isNew = !settings.data->onboardingCompleted && ref.watch(settingsAnsweredProvider);
    return isNew ? GateScreen::Onboarding : GateScreen::Home;
}
