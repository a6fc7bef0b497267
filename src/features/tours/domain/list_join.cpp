#include "features/tours/domain/list_join.h"

#include "features/tours/domain/possible_bases.h"

#include <QSet>

namespace {

using NamedLists = SidesOf<NamedList>;

// ---- names ----

void findTwins(QStringList names, QSet<QString> &twins) {
    std::sort(names.begin(), names.end());
    for (qsizetype i = 1; i < names.size(); ++i)
        if (names[i] == names[i - 1]) twins.insert(names[i]);
}

// Those without a name, or with one that occurs twice on any side, get a longer one.
NamedLists toldApart(const NamedLists &lists, const std::function<QString(const Json &)> &trait) {
    QSet<QString> unclear{QString()};
    findTwins(lists.mine.names, unclear);
    findTwins(lists.theirs.names, unclear);
    for (const auto &known : lists.common.values) findTwins(known.value.names, unclear);
    return lists.each([&](NamedList list) {
        for (qsizetype i = 0; i < list.names.size(); ++i)
            if (unclear.contains(list.names[i])) list.names[i] += '\n' + trait(list.elements[i]);
        return list;
    });
}

// Whoever changes an element that only its content tells from the others removes it and adds another.
NamedLists named(const Sides &lists, Identity identity, Identity finer) {
    NamedLists found = lists.each([identity](const Json &list) {
        NamedList named{{}, list.list()};
        for (const Json &element : std::as_const(named.elements)) named.names << identity(element);
        return named;
    });
    if (finer) found = toldApart(found, finer);
    found = toldApart(found, [](const Json &element) { return QString::fromUtf8(contentOf(element)); });
    return found.each([](const NamedList &list) { return NamedList{eachOnce(list.names), list.elements}; });
}

// ---- their order ----

using Order = SidesOf<QStringList>;

QSet<QString> asSet(const QStringList &names) { return {names.begin(), names.end()}; }

// Of two lists that have the shared names in one order. What is new stands beside its neighbours, whoever joins: the
// latest first at the beginning of a list, and last behind others.
QStringList woven(const QStringList &mine, const QStringList &theirs, const QSet<QString> &shared) {
    const auto takeNew = [&shared](const QStringList &names, qsizetype &place) {
        QStringList found;
        for (; place < names.size() && !shared.contains(names[place]); ++place) found << names[place];
        return found;
    };
    QStringList joined;
    for (qsizetype here = 0, there = 0;; ++here, ++there) {
        const QStringList newHere = takeNew(mine, here), newThere = takeNew(theirs, there);
        const bool isMineFirst = joined.isEmpty() ? newThere < newHere : newHere < newThere;
        joined << (isMineFirst ? newHere + newThere : newThere + newHere);
        if (here == mine.size()) return joined;
        joined << mine[here];
    }
}

// What only the second has comes after its neighbour there.
QStringList withNew(const QStringList &first, const QStringList &second) {
    const QSet<QString> placed = asSet(first);
    QHash<QString, QStringList> followers;
    QString neighbour;
    for (const QString &name : second) {
        if (placed.contains(name))
            neighbour = name;
        else
            followers[neighbour] << name;
    }
    QStringList joined = followers.value(QString());
    for (const QString &name : first) joined << name << followers.value(name);
    return joined;
}

QStringList joinOrder(const Order &names) {
    const QSet<QString> shared = asSet(names.mine) & asSet(names.theirs);
    const Sides order = names.each([&shared](QStringList some) {
        some.removeIf([&shared](const QString &name) { return !shared.contains(name); });
        return Json(some);
    });
    if (order.mine == order.theirs) return woven(names.mine, names.theirs, shared);
    return changedByMe(order) ? withNew(names.mine, names.theirs) : withNew(names.theirs, names.mine);
}

// ---- their elements ----

QHash<QString, Json> byName(const NamedList &list) {
    QHash<QString, Json> found;
    for (qsizetype i = 0; i < list.names.size(); ++i) found.insert(list.names[i], list.elements[i]);
    return found;
}

Json withMember(const Json &element, const QString &key, const Json &value) {
    if (element.isNull()) return element;
    JsonObject map = element.map();
    map.set(key, value);
    return map;
}

Json joinElement(const Sides &element, const ListRules &rules) {
    const QString own = rules.ownMember;
    if (own.isEmpty()) return joinRecord(element, rules.joinElement);
    const Sides others = element.each([&own](const Json &side) { return withMember(side, own, {}); });
    return withMember(joinRecord(others, rules.joinElement), own, element.mine[own]);
}

bool isMadeTwice(const Sides &element) {
    return !isNothing(element.mine) && !isNothing(element.theirs) && !sameContent(element.mine, element.theirs) &&
           changedByThem(element) && std::ranges::any_of(possibleBases(element.common), &isNothing);
}

} // namespace

Json::List joinElements(const NamedLists &lists, const ListRules &rules) {
    const auto elements = lists.each(&byName);
    Json::List joined;
    for (const QString &name : joinOrder(lists.each([](const NamedList &list) { return list.names; }))) {
        const Sides element = elements.each([&name](const auto &side) { return side.value(name); });
        if (rules.areTwo && isMadeTwice(element) && rules.areTwo(element.mine, element.theirs))
            joined << element.mine << element.theirs;
        else if (const Json one = joinElement(element, rules); !one.isNull())
            joined << one;
    }
    return joined;
}

Json joinList(const Sides &lists, Identity identity, const ListRules &rules) {
    return joinElements(named(lists, identity, rules.finer), rules);
}

QStringList eachOnce(QStringList names) {
    QHash<QString, int> count;
    for (QString &name : names)
        if (const int before = count[name]++) name += '\n' + QString::number(before);
    return names;
}

Json::List unionOf(const Json::List &mine, const Json::List &theirs, Identity identity,
                   const std::function<Json(const Json &mine, const Json &theirs)> &joinBoth) {
    Json::List all;
    QHash<QString, qsizetype> places;
    for (const auto &element : mine + theirs) {
        const QString name = identity(element);
        if (const auto place = places.constFind(name); place != places.constEnd()) {
            all[*place] = joinBoth ? joinBoth(all[*place], element) : element;
            continue;
        }
        places.insert(name, all.size());
        all << element;
    }
    return all;
}
