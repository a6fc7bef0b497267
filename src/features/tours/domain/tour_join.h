#pragma once
// Two machines, or an owner and a guest, may change one tour while neither sees the other. Before an upload replaces
// the web service's copy, both are joined: what only one side changed since their last common state counts.
//
// The maps are whole tours in the local encoding, read from whatever was stored and written again, so that they hold
// the same keys.
#include "core/values/json.h"

// What both sides had in common last is one of two states, thing by thing. What the web service still holds as it was
// sent has arrived, even when that was never confirmed. What it holds as before, although the upload had been
// confirmed, was overwritten by somebody who didn't know of it.
struct CommonTour {
    JsonObject kept;      // what this machine last took over from the web service
    JsonObject sent = {}; // what it has sent since; empty when nothing
    bool sentHasArrived = false;
};

// Changed on both sides, `mine` goes; only a show's advance status and the venue's answers are taken from `theirs`.
// Removed on one side and changed on the other, a record stays.
JsonObject joinTours(const CommonTour &common, const JsonObject &mine, const JsonObject &theirs);

// For a machine that doesn't know what both had in common: theirs, with the plans, notes, slugs and candidates that
// only this machine has.
JsonObject mergeTours(const JsonObject &mine, const JsonObject &theirs);

// Whether two stored values say the same: no value, null and an empty text are one.
bool sameContent(const Json &a, const Json &b);
