#include "features/tours/domain/written_words.h"

#include "features/shared/domain/delta_text.h"
#include "features/tours/domain/same_content.h"

#include <QSet>

namespace {

bool isTyped(const QString &key) {
    static const QSet<QString> others{"id",          "discoveredVenues", "removedCandidates", "advanceToken",
                                      "timestamp",   "latitude",         "longitude",         "color",
                                      "issuedStatus"};
    return !others.contains(key) && !key.endsWith("Id") && !key.endsWith("At") && !key.endsWith("Url");
}

QString inWords(const QString &key) { // "Agreed price" for "agreedPrice"
    QString words;
    for (const QChar c : key) words += c.isUpper() ? ' ' + QString(c.toLower()) : QString(c);
    return words.first(1).toUpper() + words.mid(1);
}

QString nameKeyOf(const Json &record) {
    for (const char *key : {"title", "documentName", "invoiceNumber", "venueName", "name", "date"})
        if (!isNothing(record[QString(key)])) return key;
    return {};
}

// As it was before.
Json counterpart(const Json &record, const Json::List &before) {
    static const QStringList identities{"id", "invoiceNumber", "date", "venueName", "name", "createdAt"};
    for (const Json &each : before)
        if (sameContent(each, record)) return each;
    for (const QString &key : identities) {
        if (isNothing(record[key])) continue;
        for (const Json &each : before)
            if (each[key] == record[key]) return each;
        break;
    }
    return {};
}

void addChanges(QStringList &lines, const QString &key, const Json &before, const Json &now);

void addRecord(QStringList &lines, const Json &before, const Json &now) {
    const QString nameKey = nameKeyOf(now);
    QStringList changes;
    for (const auto &[key, value] : now.map())
        if (key != nameKey) addChanges(changes, key, before[key], value);
    if (changes.isEmpty() && now[nameKey] == before[nameKey]) return;
    const QString name = now[nameKey].text();
    if (!name.isEmpty()) lines << '\n' + (nameKey == u"date" ? name.left(10) : name) + ':';
    lines << changes;
}

void addChanges(QStringList &lines, const QString &key, const Json &before, const Json &now) {
    if (!isTyped(key) || isNothing(now) || now.kind() == Json::Kind::Bool || sameContent(before, now)) return;
    for (const auto &[member, value] : now.map()) addChanges(lines, member, before[member], value);
    for (const Json &element : now.list()) {
        const Json known = counterpart(element, before.list());
        element.isMap() ? addRecord(lines, known, element) : addChanges(lines, key, known, element);
    }
    if (now.isMap() || now.isList()) return;
    const QString text = stripHtml(now.text()).trimmed();
    if (!text.isEmpty()) lines << (key == u"content" ? text : inWords(key) + ": " + text);
}

} // namespace

QString wordsWritten(const JsonObject &before, const JsonObject &now) {
    QStringList lines;
    for (const auto &[key, value] : now) addChanges(lines, key, before[key], value);
    return lines.join('\n').trimmed();
}
