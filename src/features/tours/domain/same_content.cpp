#include "features/tours/domain/same_content.h"

#include <QVarLengthArray>

#include <algorithm>

bool isNothing(const Json &value) {
    return value.isNull() || (value.isText() && value.toString().isEmpty()) ||
           (value.isList() && value.list().isEmpty());
}

namespace {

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

void addContent(QByteArray &content, const Json &value) {
    if (isNothing(value)) return;
    if (value.isMap()) {
        QVarLengthArray<const JsonObject::Member *, 64> members;
        for (const auto &member : value.map())
            if (!isNothing(member.value)) members.append(&member);
        std::ranges::sort(members, {}, &JsonObject::Member::key);
        content += '{';
        for (const auto *member : members) {
            content += member->key.toUtf8() + ':';
            addContent(content, member->value);
            content += ',';
        }
        content += '}';
    } else if (value.isList()) {
        content += '[';
        for (const auto &element : value.list()) {
            addContent(content, element);
            content += ',';
        }
        content += ']';
    } else {
        content += value.toUtf8();
    }
}

} // namespace

bool sameContent(const Json &a, const Json &b) {
    if (isNothing(a) || isNothing(b)) return isNothing(a) && isNothing(b);
    if (a.isList() && b.isList())
        return (a.list().constData() == b.list().constData() && a.list().size() == b.list().size()) ||
               std::equal(a.list().begin(), a.list().end(), b.list().begin(), b.list().end(), &sameContent);
    return a.isMap() && b.isMap() ? sameMembers(a.map(), b.map()) : a == b;
}

QByteArray contentOf(const Json &value) {
    QByteArray content;
    addContent(content, value);
    return content;
}
