#pragma once
// Joins lists of records or texts element by element. An element is found again by its name: an id, a title, or the
// content where it has nothing else.
#include "features/tours/domain/record_join.h"

using Identity = QString (*)(const Json &element); // empty when there is none

struct ListRules {
    Join joinElement = nullptr;                                     // both sides have it
    Identity finer = nullptr;                                       // of those that share an identity
    bool (*areTwo)(const Json &mine, const Json &theirs) = nullptr; // of new ones under one identity; both are kept
    const char *ownMember = nullptr;                                // that each machine has for itself
};
Json joinList(const Sides &lists, Identity identity, const ListRules &rules);

struct NamedList { // of the same length
    QStringList names;
    Json::List elements;
};
Json::List joinElements(const SidesOf<NamedList> &lists, const ListRules &rules);
QStringList eachOnce(QStringList names); // a repeated one gets a number

// Mine in their order, then what only they have; where both have it, theirs, or what `joinBoth` makes of them.
Json::List unionOf(const Json::List &mine, const Json::List &theirs, Identity identity,
                   const std::function<Json(const Json &mine, const Json &theirs)> &joinBoth = {});
