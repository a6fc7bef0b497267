#pragma once
// How what two sides have changed becomes one again, for the parts of joinTours(). Each part says which of its keys belong
// together and how its lists find their elements again.
#include "features/tours/domain/tour_join.h"

#include <QHash>

struct KnownValue {
    Json value;
    KnownTour::Origin origin = KnownTour::Theirs;
};

struct Sides { // one thing as each side knows it
    QList<KnownValue> common;
    Json mine, theirs;

    template<class Part> Sides each(Part part) const {
        Sides parts{{}, part(mine), part(theirs)};
        for (const auto &known : common) parts.common.append({part(known.value), known.origin});
        return parts;
    }
    Sides at(const QString &key) const {
        return each([&key](const Json &side) { return side[key]; });
    }
};

bool isNothing(const Json &value); // none, null or empty

bool changedByThem(const Sides &sides);
bool changedByMe(const Sides &sides);
bool mayBeChangedByMe(const Sides &sides); // as far as they know
Json joinAsOneValue(const Sides &sides);
Json joinLines(const Sides &texts); // unless one has markup
Json joinDocumentText(const Sides &texts);

// Keys whose values make sense only together, and who wins when both sides changed one of them.
struct Group {
    QStringList keys;
    bool theirsWin = false;
};

using Join = Json (*)(const Sides &);

struct Rules {
    QList<Group> groups;
    QHash<QString, Join> joins; // every other key is a list of records or texts, or one value
};
Json joinKeyByKey(const Sides &sides, const Rules &rules);
inline Json joinFields(const Sides &record) { return joinKeyByKey(record, {}); }
Json joinRecord(const Sides &sides, Join joinBoth); // null when it is removed

// ---- lists whose elements are found again by an identity ----

struct Names { // of the elements of one list, as each side knows it
    QList<QStringList> common;
    QStringList mine, theirs;
};

using Identity = QString (*)(const Json &element); // empty when there is none

struct ListRules {
    Join joinElement = nullptr;                                     // both sides have it
    Identity finer = nullptr;                                       // of those that share an identity
    bool (*areTwo)(const Json &mine, const Json &theirs) = nullptr; // of new ones under one identity; both are kept
    const char *ownMember = nullptr;                                // that each machine has for itself
};
Json joinList(const Sides &sides, Identity identity, const ListRules &rules);
Json::List joinElements(const Sides &sides, const Names &names, const ListRules &rules);
QStringList eachOnce(QStringList names); // a repeated one gets a number

// Mine in their order, then what only they have; where both have it, theirs, or what `joinBoth` makes of them.
Json::List unionOf(const Json::List &mine, const Json::List &theirs, Identity identity,
                   const std::function<Json(const Json &mine, const Json &theirs)> &joinBoth = {});
