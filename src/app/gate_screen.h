#pragma once
// Which screen the user sees, from what is known of the session.
#include "core/state/scope.h"

enum class GateScreen { Progress, SignIn, Onboarding, Home };

GateScreen chooseGateScreen(Ref &ref);
inline constexpr Derived<GateScreen> gateScreenProvider{&chooseGateScreen};
