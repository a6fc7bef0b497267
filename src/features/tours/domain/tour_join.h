#pragma once
// Two machines, or an owner and a guest, may change one tour while neither sees the other. Before an upload replaces
// the web service's copy, both are joined: what only one side changed since their last common state counts.
//
// The maps are whole tours in the local encoding, read from whatever was stored and written again, so that they hold
// the same keys. An example, with reminders as id and text:
//
//     common  {name: North, startCity: Rome, reminders: [a: Van, b: Visa]}
//     mine    {name: South, startCity: Rome, reminders: [c: Bus]}
//     theirs  {name: North, startCity: Oslo, reminders: [a: Van, b: Visas]}
//     joined  {name: South, startCity: Oslo, reminders: [c: Bus, b: Visas]}
//
// The name is from here, the city from there. Here both reminders were removed and one came: "a" is gone, "b" stays,
// because somebody has just worked on it there.
#include "features/tours/domain/sides.h"

struct KnownTour { // a state that the web service had, or may have had
    using enum Origin;
    JsonObject tour;
    Origin origin = Theirs;
};

// There is one common state, unless theirs doesn't say what it was built on: then these are all that it may be, oldest
// first.
//
// Changed on both sides, a value is as in `mine`; only a venue's answers, and what was decided about them, are taken from
// `theirs`. Lists are joined by their elements, notes by their lines. Removed on one side and changed on the other, a
// record stays.
JsonObject joinTours(const QList<KnownTour> &common, const JsonObject &mine, const JsonObject &theirs);

// For a machine that doesn't know what both had in common: theirs, with the plans, notes, slugs and candidates that
// only this machine has.
JsonObject mergeTours(const JsonObject &mine, const JsonObject &theirs);

// Whether both say the same. The order of candidates says nothing.
bool sameTour(const JsonObject &a, const JsonObject &b);
