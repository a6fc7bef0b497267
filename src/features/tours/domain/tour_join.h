#pragma once
// Two machines, or an owner and a guest, may change one tour while neither sees the other. Before an upload replaces
// the web service's copy, both are joined: what only one side changed since `kept`, the last copy they had in common,
// counts.
//
// The maps are whole tours in the local encoding, read from whatever was stored and written again, so that they hold
// the same keys.
#include "core/values/json.h"

// Changed on both sides, `mine` goes; only a show's advance status and the venue's answers are taken from `theirs`.
// Removed on one side and changed on the other, a record stays.
JsonObject joinTours(const JsonObject &kept, const JsonObject &mine, const JsonObject &theirs);

// Whether two stored values say the same: no value, null and an empty text are one.
bool sameContent(const Json &a, const Json &b);
