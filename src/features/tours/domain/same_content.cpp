#include "features/tours/domain/same_content.h"

#include "core/values/json_writer.h"

#include <QVarLengthArray>

#include <algorithm>

bool isNothing(const Json &value) {
    return value.isNull() || (value.isText() && value.letters().isEmpty()) ||
           (value.isList() && value.list().isEmpty());
}

namespace {

bool isEmptyMap(const Json &value) { return value.isMap() && value.map().isEmpty(); }

// PHP hands 1350.0 on as 1350, and {} as [].
bool sameInPhp(const Json &a, const Json &b) {
    const auto isEmpty = [](const Json &value) {
        return isEmptyMap(value) || (value.isList() && value.list().isEmpty());
    };
    return a.isNumber() && b.isNumber() ? a.toReal() == b.toReal() : isEmpty(a) && isEmpty(b);
}

// Most maps have their members in one order: the others are searched for.
bool sameMembers(const JsonObject &a, const JsonObject &b) {
    const JsonObject::Member *mine = a.begin(), *theirs = b.begin();
    if (mine == theirs) return a.size() == b.size(); // a copy of the other
    for (; mine != a.end() && theirs != b.end() && mine->key == theirs->key; ++mine, ++theirs)
        if (!sameContent(mine->value, theirs->value)) return false;
    return std::all_of(mine, a.end(), [&b](const auto &member) { return sameContent(member.value, b[member.key]); }) &&
           std::none_of(theirs, b.end(),
                        [&a](const auto &member) { return !a.contains(member.key) && !isNothing(member.value); });
}

void addContent(JsonWriter &content, const Json &value, bool isForHash) {
    const auto isLeftOut = [isForHash](const Json &part) {
        return isNothing(part) || (!isForHash && isEmptyMap(part));
    };
    if (isLeftOut(value)) return;
    if (value.isMap()) {
        QVarLengthArray<const JsonObject::Member *, 64> members;
        fetchTexts(value.map());
        for (const auto &member : value.map())
            if (!isLeftOut(member.value)) members.append(&member);
        std::ranges::sort(members, {}, &JsonObject::Member::key);
        content.add('{');
        for (const auto *member : members) {
            content.addPlain(member->key);
            content.add(':');
            addContent(content, member->value, isForHash);
            content.add(',');
        }
        content.add('}');
    } else if (value.isList()) {
        content.add('[');
        for (const auto &element : value.list()) {
            addContent(content, element, isForHash);
            content.add(',');
        }
        content.add(']');
    } else {
        content.add(value.isNumber() && !isForHash ? Json(value.toReal()) : value);
    }
}

// Web services trim texts, make one blank of several, store accents in two parts, and write "&amp;".
QString wordsOf(const Json &text) {
    QStringList lines =
        text.toString().replace("&amp;", "&").normalized(QString::NormalizationForm_C).trimmed().split('\n');
    for (QString &line : lines) line = line.simplified();
    return lines.join('\n');
}

} // namespace

bool sameContent(const Json &a, const Json &b) {
    if (a.kind() != b.kind()) return (isNothing(a) && isNothing(b)) || sameInPhp(a, b);
    if (a.isList())
        return (a.list().constData() == b.list().constData() && a.list().size() == b.list().size()) ||
               std::equal(a.list().begin(), a.list().end(), b.list().begin(), b.list().end(), &sameContent);
    return a.isMap() ? sameMembers(a.map(), b.map()) : a == b;
}

bool sameWords(const Json &a, const Json &b) {
    if (sameContent(a, b)) return true;
    if (a.isText() || b.isText()) return wordsOf(a) == wordsOf(b);
    if (a.isList() && b.isList())
        return std::equal(a.list().begin(), a.list().end(), b.list().begin(), b.list().end(), &sameWords);
    if (!a.isMap() || !b.isMap()) return false;
    const auto isInBoth = [&](const auto &member) { return sameWords(a[member.key], b[member.key]); };
    return std::ranges::all_of(a.map(), isInBoth) && std::ranges::all_of(b.map(), isInBoth);
}

QByteArray contentOf(const Json &value) {
    JsonWriter content;
    addContent(content, value, false);
    return content.take();
}

QByteArray contentToHash(const Json &value) {
    JsonWriter content;
    addContent(content, value, true);
    return content.take();
}
