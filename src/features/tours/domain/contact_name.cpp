#include "features/tours/domain/contact_name.h"

#include "core/values/fields.h"

namespace {

std::optional<QString> textOrNone(const Json &value) {
    return value.isNull() ? std::optional<QString>() : as::strictText(value);
}

// Empty when the map names the contact in the present way, or not at all.
QStringList wordsOfWholeName(const JsonObject &map) {
    if (!map[u"contactFirstName"].isNull()) return {};
    const QString name = textOrNone(map[u"contactName"]).value_or(QString());
    return name.isEmpty() ? QStringList() : name.split(' ');
}

} // namespace

std::optional<QString> contactFirstName(const JsonObject &map) {
    const QStringList words = wordsOfWholeName(map);
    return words.isEmpty() ? textOrNone(map[u"contactFirstName"]) : words.first();
}

std::optional<QString> contactLastName(const JsonObject &map) {
    const QStringList words = wordsOfWholeName(map);
    return words.size() < 2 ? textOrNone(map[u"contactLastName"]) : words.mid(1).join(' ');
}
