#pragma once
// The preferences of this installation: settings, session and choices of its user.
// scope.read(preferencesProvider)->value("dateFormat").toString("MMM d, yyyy");
// (void)preferences->set("isArtistBooking", true);
#include "core/platform/key_value_store.h"
#include "core/state/scope.h"

std::shared_ptr<KeyValueStore> systemPreferences(Ref &ref);
inline constexpr Service<KeyValueStore> preferencesProvider{&systemPreferences};
