#pragma once
#include "core/state/scope.h"

// The tour whose notes the round button of the workspace opens; empty where there is no such button.
QString tourOfNotesButton(Ref &ref);
inline constexpr Derived<QString> tourOfNotesButtonProvider{&tourOfNotesButton};
