#include "features/tours/domain/record_join.h"

#include "features/tours/domain/text_join.h"

#include <QRegularExpression>
#include <QSet>

bool isNothing(const Json &value) {
    return value.isNull() || (value.isText() && value.toString().isEmpty()) ||
           (value.isList() && value.list().isEmpty());
}

namespace {

// How often the latest value came there from here.
int arrivalsOfLast(const QList<KnownValue> &common) {
    int arrivals = 0;
    bool isCounted = false;
    for (const auto &[value, origin] : common) {
        const bool isThere = sameContent(value, common.last().value);
        if (isThere && !isCounted && origin == KnownTour::Ours) ++arrivals;
        isCounted = isThere && (isCounted || origin == KnownTour::Ours);
    }
    return arrivals;
}

// What the other side may have built on: the latest common value and, when that was a change made here, what was there
// before. A change that others have passed on, or that arrived a third time, is known there: whoever then puts back what
// was before it means it.
QList<Json> basesOf(const Sides &sides) {
    const QList<KnownValue> &common = sides.common;
    QList<Json> bases{common.last().value};
    qsizetype change = common.size() - 1;
    while (change > 0 && sameContent(common[change].value, common[change - 1].value)) --change;
    const auto isFromThem = [](const KnownValue &known) { return known.origin == KnownTour::Theirs; };
    if (change == 0 || std::any_of(common.begin() + change, common.end(), isFromThem)) return bases;
    if (arrivalsOfLast(common) > 2) return bases;
    for (qsizetype i = 0; i < change; ++i) bases << common[i].value;
    return bases;
}

} // namespace

bool changedByThem(const Sides &sides) {
    const QList<Json> bases = basesOf(sides);
    return std::none_of(bases.begin(), bases.end(), [&](const Json &base) { return sameContent(base, sides.theirs); });
}

bool changedByMe(const Sides &sides) {
    return !sameContent(sides.mine, changedByThem(sides) ? sides.common.last().value : sides.theirs);
}

bool mayBeChangedByMe(const Sides &sides) {
    const QList<Json> bases = basesOf(sides);
    return std::any_of(bases.begin(), bases.end(), [&](const Json &base) { return !sameContent(base, sides.mine); });
}

Json joinAsOneValue(const Sides &sides) { return changedByMe(sides) ? sides.mine : sides.theirs; }

namespace {

Json joinTexts(const Sides &texts, QString (*join)(const QString &common, const QString &mine, const QString &theirs)) {
    if (!changedByThem(texts)) return texts.mine;
    if (!mayBeChangedByMe(texts)) return texts.theirs;
    // Where they may not have seen the last change made here, they have not undone it.
    return join(basesOf(texts).last().toString(), texts.mine.toString(), texts.theirs.toString());
}

} // namespace

Json joinLines(const Sides &texts) {
    static const QRegularExpression markup("</[a-z][a-z0-9]*>|<br\\b", QRegularExpression::CaseInsensitiveOption);
    const auto hasMarkup = [](const Json &text) { return text.toString().contains(markup); };
    return hasMarkup(texts.mine) || hasMarkup(texts.theirs) ? joinAsOneValue(texts) : joinTexts(texts, &joinedText);
}

Json joinDocumentText(const Sides &texts) { return joinTexts(texts, &joinedDocument); }

namespace {

bool isListOfThings(const Json &value) {
    const auto isThing = [](const Json &element) { return element.isMap() || element.isText(); };
    return value.isList() && std::ranges::all_of(value.list(), isThing);
}

// Guests, songs, addresses ...
Json joinInnerList(const Sides &sides) {
    if (!changedByThem(sides)) return sides.mine;
    if (!mayBeChangedByMe(sides)) return sides.theirs;
    return joinList(sides, [](const Json &element) { return element[u"id"].toString(); }, {&joinFields});
}

Json only(const QStringList &keys, const Json &map) {
    JsonObject part;
    for (const auto &key : keys)
        if (const auto *value = map.map().find(key)) part.set(key, *value);
    return part;
}

} // namespace

Json joinKeyByKey(const Sides &sides, const Rules &rules) {
    if (sameContent(sides.mine, sides.theirs)) return sides.mine;
    if (!changedByThem(sides)) return sides.mine;
    JsonObject joined = sides.mine.map();
    QSet<QString> done;
    const auto take = [&](const QString &key, const Json &from) {
        if (const auto *value = from.map().find(key))
            joined.set(key, *value);
        else
            joined.remove(key);
    };
    for (const auto &group : rules.groups) {
        const Sides values = sides.each([&group](const Json &side) { return only(group.keys, side); });
        const bool fromThem = group.theirsWin ? changedByThem(values) : !changedByMe(values);
        for (const auto &key : group.keys) take(key, fromThem ? sides.theirs : sides.mine);
        done.unite(QSet<QString>(group.keys.begin(), group.keys.end()));
    }
    const auto joinKey = [&](const QString &key) {
        if (done.contains(key)) return;
        const Sides values = sides.at(key);
        if (const auto join = rules.joins.value(key))
            joined.set(key, join(values));
        else if (isListOfThings(values.mine) && isListOfThings(values.theirs))
            joined.set(key, joinInnerList(values));
        else if (!changedByMe(values))
            take(key, sides.theirs);
    };
    for (const auto &member : sides.mine.map()) joinKey(member.key);
    for (const auto &member : sides.theirs.map())
        if (!sides.mine.map().contains(member.key)) joinKey(member.key);
    return joined;
}

Json joinRecord(const Sides &sides, Join joinBoth) {
    if (isNothing(sides.mine)) return changedByThem(sides) ? sides.theirs : Json();
    // Whoever removed it may not have known of a change made here.
    if (isNothing(sides.theirs)) return mayBeChangedByMe(sides) ? sides.mine : Json();
    return joinBoth(sides);
}

// ---- lists ----

namespace {

// Those without a name, or with one that occurs twice on any side, get a longer one.
void tellApart(Names &names, const Sides &sides, const std::function<QString(const Json &)> &trait) {
    QSet<QString> unclear{QString()};
    const auto findTwins = [&unclear](QStringList found) {
        std::sort(found.begin(), found.end());
        for (qsizetype i = 1; i < found.size(); ++i)
            if (found[i] == found[i - 1]) unclear.insert(found[i]);
    };
    const auto clear = [&](QStringList &found, const Json::List &elements) {
        for (qsizetype i = 0; i < found.size(); ++i)
            if (unclear.contains(found[i])) found[i] += '\n' + trait(elements[i]);
    };
    findTwins(names.mine);
    findTwins(names.theirs);
    for (const auto &found : names.common) findTwins(found);
    clear(names.mine, sides.mine.list());
    clear(names.theirs, sides.theirs.list());
    for (qsizetype i = 0; i < names.common.size(); ++i) clear(names.common[i], sides.common[i].value.list());
}

// Whoever changes an element that only its content tells from the others removes it and adds another.
Names namesOf(const Sides &sides, Identity identity, Identity finer) {
    const auto identities = [identity](const Json &list) {
        QStringList found;
        for (const auto &element : list.list()) found << identity(element);
        return found;
    };
    Names names{{}, identities(sides.mine), identities(sides.theirs)};
    for (const auto &known : sides.common) names.common << identities(known.value);
    if (finer) tellApart(names, sides, finer);
    tellApart(names, sides, [](const Json &element) { return QString::fromUtf8(contentOf(element)); });
    names.mine = eachOnce(names.mine);
    names.theirs = eachOnce(names.theirs);
    for (QStringList &known : names.common) known = eachOnce(known);
    return names;
}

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

QStringList joinOrder(const Sides &sides, const Names &names) {
    const auto asSet = [](const QStringList &some) { return QSet<QString>(some.begin(), some.end()); };
    const QSet<QString> ofBoth = asSet(names.mine) & asSet(names.theirs);
    const auto orderOf = [&ofBoth](QStringList some) {
        some.removeIf([&ofBoth](const QString &name) { return !ofBoth.contains(name); });
        return Json(some);
    };
    Sides order{{}, orderOf(names.mine), orderOf(names.theirs)};
    if (order.mine == order.theirs) return woven(names.mine, names.theirs, ofBoth);
    for (qsizetype i = 0; i < names.common.size(); ++i)
        order.common.append({orderOf(names.common[i]), sides.common[i].origin});

    const bool isMine = changedByMe(order);
    const QStringList &first = isMine ? names.mine : names.theirs, &second = isMine ? names.theirs : names.mine;
    const QSet<QString> placed = asSet(first);
    QHash<QString, QStringList> followers; // what only the second has comes after its neighbour there
    QString neighbour;
    for (const auto &name : second) {
        if (placed.contains(name))
            neighbour = name;
        else
            followers[neighbour] << name;
    }
    QStringList joined = followers.value(QString());
    for (const auto &name : first) joined << name << followers.value(name);
    return joined;
}

QHash<QString, Json> byName(const QStringList &names, const Json &list) {
    QHash<QString, Json> found;
    for (qsizetype i = 0; i < names.size(); ++i) found.insert(names[i], list.list()[i]);
    return found;
}

Json withMember(const Json &element, const QString &key, const Json &value) {
    if (element.isNull()) return element;
    JsonObject map = element.map();
    map.set(key, value);
    return map;
}

bool isMadeTwice(const Sides &sides) {
    const QList<Json> bases = basesOf(sides);
    return !isNothing(sides.mine) && !isNothing(sides.theirs) && !sameContent(sides.mine, sides.theirs) &&
           changedByThem(sides) && std::any_of(bases.begin(), bases.end(), &isNothing);
}

} // namespace

Json::List joinElements(const Sides &sides, const Names &names, const ListRules &rules) {
    const auto mine = byName(names.mine, sides.mine), theirs = byName(names.theirs, sides.theirs);
    QList<QHash<QString, Json>> common;
    for (qsizetype i = 0; i < names.common.size(); ++i) common << byName(names.common[i], sides.common[i].value);

    Json::List joined;
    for (const auto &name : joinOrder(sides, names)) {
        Sides element{{}, mine.value(name), theirs.value(name)};
        for (qsizetype i = 0; i < common.size(); ++i)
            element.common.append({common[i].value(name), sides.common[i].origin});
        if (rules.areTwo && isMadeTwice(element) && rules.areTwo(element.mine, element.theirs)) {
            joined << element.mine << element.theirs;
            continue;
        }
        const QString own = rules.ownMember;
        if (!own.isEmpty()) element = element.each([&own](const Json &side) { return withMember(side, own, {}); });
        const Json one = joinRecord(element, rules.joinElement);
        if (!one.isNull()) joined << (own.isEmpty() ? one : withMember(one, own, mine.value(name)[own]));
    }
    return joined;
}

Json joinList(const Sides &sides, Identity identity, const ListRules &rules) {
    return joinElements(sides, namesOf(sides, identity, rules.finer), rules);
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
