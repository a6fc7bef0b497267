#include "features/tours/domain/same_content.h"

#include <QMap>

bool isNothing(const Json &value) {
    return value.isNull() || (value.isText() && value.toString().isEmpty()) ||
           (value.isList() && value.list().isEmpty());
}

bool sameContent(const Json &a, const Json &b) {
    if (isNothing(a) || isNothing(b)) return isNothing(a) && isNothing(b);
    if (a.isList() && b.isList())
        return std::equal(a.list().begin(), a.list().end(), b.list().begin(), b.list().end(), &sameContent);
    if (!a.isMap() || !b.isMap()) return a == b;
    const auto coveredBy = [](const JsonObject &x, const JsonObject &y) {
        return std::all_of(x.begin(), x.end(),
                           [&y](const auto &member) { return sameContent(member.value, y[member.key]); });
    };
    const auto onlyThere = [](const JsonObject &x, const JsonObject &y) {
        return std::any_of(x.begin(), x.end(),
                           [&y](const auto &member) { return !y.contains(member.key) && !isNothing(member.value); });
    };
    return coveredBy(a.map(), b.map()) && !onlyThere(b.map(), a.map());
}

QByteArray contentOf(const Json &value) {
    if (isNothing(value)) return {};
    if (value.isMap()) {
        QMap<QString, QByteArray> members;
        for (const auto &[key, member] : value.map())
            if (!isNothing(member)) members.insert(key, contentOf(member));
        QByteArray content = "{";
        for (auto member = members.begin(); member != members.end(); ++member)
            content += member.key().toUtf8() + ':' + member.value() + ',';
        return content + '}';
    }
    if (!value.isList()) return value.toUtf8();
    QByteArray content = "[";
    for (const auto &element : value.list()) content += contentOf(element) + ',';
    return content + ']';
}
