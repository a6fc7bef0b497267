#pragma once
// Looks up the capacities of venues, in groups. What is found is stored with each group, so that a search that is stopped
// or fails keeps it. Throws what the AI endpoint throws.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "core/values/records.h"

#include <stop_token>

struct FoundCapacity;
struct Venue;

struct CapacitySearch {
    bool readsPages = true; // a web search for each venue, for the AI endpoint to read
    std::function<void(const QString &text, int done)> tell = [](const QString &, int) {}; // done: venues searched
    std::function<void(const QList<FoundCapacity> &found)> onFound = [](const QList<FoundCapacity> &) {};
    std::stop_token stop = {};
};
Task<> searchCapacities(Scope &scope, QString tourId, QList<Shared<Venue>> venues, CapacitySearch search);
