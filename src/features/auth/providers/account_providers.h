#pragma once
// On whose behalf the user works: the own one, or as a guest that of a main account. Which tour is open is told here,
// too, for a guest of one tour acts for its owner while it is open. Nothing of it is stored.
#include "core/state/scope.h"

inline constexpr StateProvider<QString> selectedTourIdProvider; // chosen in a list; empty when none is
inline constexpr StateProvider<QString> activeTourIdProvider;   // open in the workspace; likewise

// Whether a guest works for a main account, and for which. enterAccount() changes both.
inline constexpr StateProvider<bool> viewingGuestToursProvider;
inline constexpr StateProvider<std::optional<QString>> selectedGuestMainAccountIdProvider;

// That of the main account, or the user's own. No tour of the one before stays open.
void enterAccount(Scope &scope, std::optional<QString> mainAccountId = {});

// Whose data is stored on the web service and asked for there. Empty while nobody is signed in.
QString targetUserId(Ref &ref);
inline constexpr Derived<QString> targetUserIdProvider{&targetUserId};
