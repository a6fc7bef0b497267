#include "features/tours/domain/record_join.h"

#include "features/tours/domain/list_join.h"
#include "features/tours/domain/possible_bases.h"
#include "features/tours/domain/text_join.h"

#include <QRegularExpression>
#include <QSet>

namespace {

bool isListOfThings(const Json &value) {
    const auto isThing = [](const Json &element) { return element.isMap() || element.isText(); };
    return value.isList() && std::ranges::all_of(value.list(), isThing);
}

// Guests, songs, addresses ...
Json joinInnerList(const Sides &lists) {
    if (!changedByThem(lists)) return lists.mine;
    if (!mayBeChangedByMe(lists)) return lists.theirs;
    return joinList(lists, [](const Json &element) { return element[u"id"].toString(); }, {&joinFields});
}

Json only(const QStringList &keys, const Json &map) {
    JsonObject part;
    for (const QString &key : keys)
        if (const Json *value = map.map().find(key)) part.set(key, *value);
    return part;
}

void joinGroup(const Group &group, const Sides &record, JsonObject &joined) {
    const Sides values = record.each([&group](const Json &side) { return only(group.keys, side); });
    const bool isTheirs = group.theirsWin ? changedByThem(values) : !changedByMe(values);
    for (const QString &key : group.keys) copyMember(key, isTheirs ? record.theirs : record.mine, joined);
}

void joinMember(const QString &key, Join join, const Sides &record, JsonObject &joined) {
    const Sides values = record.at(key);
    if (join)
        joined.set(key, join(values));
    else if (isListOfThings(values.mine) && isListOfThings(values.theirs))
        joined.set(key, joinInnerList(values));
    else if (!changedByMe(values))
        copyMember(key, record.theirs, joined);
}

QStringList keysOf(const Sides &record) {
    QStringList keys;
    for (const auto &member : record.mine.map()) keys << member.key;
    for (const auto &member : record.theirs.map())
        if (!record.mine.map().contains(member.key)) keys << member.key;
    return keys;
}

Json joinTexts(const Sides &texts, QString (*join)(const QString &common, const QString &mine, const QString &theirs)) {
    if (!changedByThem(texts)) return texts.mine;
    if (!mayBeChangedByMe(texts)) return texts.theirs;
    // Where they may not have seen the last change made here, they have not undone it.
    return join(possibleBases(texts.common).last().toString(), texts.mine.toString(), texts.theirs.toString());
}

} // namespace

void copyMember(const QString &key, const Json &from, JsonObject &to) {
    if (const Json *value = from.map().find(key))
        to.set(key, *value);
    else
        to.remove(key);
}

Json joinKeyByKey(const Sides &record, const Rules &rules) {
    if (sameContent(record.mine, record.theirs) || !changedByThem(record)) return record.mine;
    JsonObject joined = record.mine.map();
    QSet<QString> grouped;
    for (const Group &group : rules.groups) {
        joinGroup(group, record, joined);
        grouped.unite({group.keys.begin(), group.keys.end()});
    }
    for (const QString &key : keysOf(record))
        if (!grouped.contains(key)) joinMember(key, rules.joins.value(key), record, joined);
    return joined;
}

Json joinRecord(const Sides &record, Join joinBoth) {
    if (isNothing(record.mine)) return changedByThem(record) ? record.theirs : Json();
    // Whoever removed it may not have known of a change made here.
    if (isNothing(record.theirs)) return mayBeChangedByMe(record) ? record.mine : Json();
    return joinBoth(record);
}

Json joinLines(const Sides &texts) {
    static const QRegularExpression markup("</[a-z][a-z0-9]*>|<br\\b", QRegularExpression::CaseInsensitiveOption);
    const auto hasMarkup = [](const Json &text) { return text.toString().contains(markup); };
    return hasMarkup(texts.mine) || hasMarkup(texts.theirs) ? joinAsOneValue(texts) : joinTexts(texts, &joinedText);
}

Json joinDocumentText(const Sides &texts) { return joinTexts(texts, &joinedDocument); }
