#include "features/tours/data/answered_tour.h"

#include "features/tours/domain/removed_candidates.h"
#include "features/tours/domain/tour_join.h"
#include "features/tours/domain/tour_lists.h"

#include "core/values/fields.h"
#include "core/values/ids.h"
#include "features/tours/domain/saved_document.h"

#include <QRegularExpression>
#include <QUrl>

namespace {

QStringList otherKeysOf(const QString &key) {
    static const QHash<QString, QStringList> others{
        {"savedVenues", {"saved_venues"}},
        {"discoveredVenues", {"discovered_venues"}},
        {"savedPressReleases", {"saved_press_releases"}},
        {"savedMedia", {"saved_media"}},
        {"tourPlan", {"tour_plan", "tour_plans"}},
        {"createdAt", {"created_at", "date", "post_date", "date_gmt"}},
    };
    return others.value(key);
}

bool speaksOf(const JsonObject &answer, const QString &key) {
    const QStringList others = otherKeysOf(key);
    return answer.contains(key) ||
           std::any_of(others.begin(), others.end(), [&](const QString &other) { return answer.contains(other); });
}

// ---- lists that aren't told ----

// What tells an element of a list from the others, unless two have it.
QString nameOf(const Json &element) {
    if (!element[u"date"].isNull()) return element[u"date"].text().left(10); // a day, whose venue may change
    QStringList parts;
    for (const auto key : {u"id", u"venueId", u"venueName", u"location", u"invoiceNumber", u"createdAt"})
        parts << element[key].text();
    return parts.join('\n');
}

Json completed(const Json &known, const Json &told);

QHash<QString, QList<qsizetype>> placesByName(const Json::List &elements) {
    QHash<QString, QList<qsizetype>> places;
    for (qsizetype i = 0; i < elements.size(); ++i)
        if (elements[i].isMap()) places[nameOf(elements[i])] << i;
    return places;
}

Json::List eachCompleted(const Json::List &known, Json::List told) {
    const auto places = placesByName(known), placesTold = placesByName(told);
    for (auto found = placesTold.begin(); found != placesTold.end(); ++found) {
        const QList<qsizetype> same = places.value(found.key());
        if (same.size() != 1 || found->size() != 1) continue;
        Json &element = told[found->first()];
        element = completed(known[same.first()], element);
    }
    return told;
}

// What should be a list and isn't (false, "", null, an object) says nothing: nobody has emptied it.
Json completed(const Json &known, const Json &told) {
    if (known.isList()) {
        const auto elements = as::list(told);
        return elements ? eachCompleted(known.list(), *elements) : known;
    }
    if (!known.isMap() || !told.isMap()) return told;
    JsonObject map = told.map();
    for (const auto &[key, value] : known.map())
        if (value.isList() || (value.isMap() && map.contains(key))) map.set(key, completed(value, map[key]));
    return map;
}

// Under whichever key the answer has the list.
JsonObject withLocalKeys(JsonObject answer) {
    eachList([&answer](const QString &key, auto) {
        for (const QString &other : otherKeysOf(key)) {
            if (!as::list(answer[key]) && as::list(answer[other])) answer.set(key, Json(answer[other]));
            answer.remove(other);
        }
    });
    return answer;
}

Json withoutPaths(const Json &documents) {
    Json::List list = documents.list();
    for (auto &document : list) {
        JsonObject map = document.map();
        if (map.contains(u"uploadedFilePath")) map.set("uploadedFilePath", {});
        document = map;
    }
    return list;
}

QString lastPart(const QString &path) { return path.mid(path.lastIndexOf(QRegularExpression("[/\\\\]")) + 1); }

// As on the machine that attached the file, else as in its address.
QString fileNameIn(const Json &document) {
    const QString name = lastPart(document[u"uploadedFilePath"].toString());
    return name.isEmpty() ? QUrl(document[u"fileUrl"].toString()).fileName() : name;
}

QString pathOf(const SavedDocument &document) { return document.uploadedFilePath.value_or(QString()); }

// Whether the file that is known here is still the document's. Elsewhere another one may have taken its place.
bool hasFileOf(const SavedDocument &known, const SavedDocument &document, const QString &name) {
    const QString before = known.fileUrl.value_or(QString()), now = document.fileUrl.value_or(QString());
    if (pathOf(known).isEmpty()) return false;
    return now.isEmpty() || now == before || (before.isEmpty() && lastPart(pathOf(known)) == name);
}

// "rider.pdf", "rider (2).pdf" ...: a file that is here already counts as fetched.
QString freePath(const QString &folder, const QString &name, const QSet<QString> &taken) {
    const auto dot = name.lastIndexOf('.') > 0 ? name.lastIndexOf('.') : name.size();
    QString path = folder + "/" + name;
    for (int number = 2; taken.contains(path); ++number)
        path = QStringLiteral("%1/%2 (%3)%4").arg(folder, name.first(dot)).arg(number).arg(name.sliced(dot));
    return path;
}

} // namespace

QString idOf(const Json &answer) { return answer[u"id"].isNull() ? QString() : answer[u"id"].text(); }

bool isWholeTour(const JsonObject &answer) {
    constexpr std::array contents{u"tourPlan",     u"tour_plan", u"savedVenues",
                                  u"saved_venues", u"invoices",  u"documents"};
    return std::any_of(contents.begin(), contents.end(), [&](auto key) { return answer.contains(key); });
}

JsonObject readAnswer(const JsonObject &answer, const JsonObject &otherwise) {
    JsonObject map = asAnswer(withoutRemovedCandidates(Tour::fromMap(completed(otherwise, withLocalKeys(answer)))));
    for (const auto &member : otherwise)
        if (!member.value.isList() && !speaksOf(answer, member.key)) map.set(member.key, member.value);
    map.set("isSummary", false);
    return map;
}

JsonObject asAnswer(const Tour &tour) {
    JsonObject map = tour.toMap();
    map.set("isSummary", false);
    map.set("documents", withoutPaths(map[u"documents"]));
    return map;
}

Tour withListsOf(const Tour &before, const JsonObject &mapBefore, Tour tour, const JsonObject &map) {
    eachList([&](const char *key, auto list) {
        if (sameContent(map[QString(key)], mapBefore[QString(key)])) tour.*list = before.*list;
    });
    return tour;
}

Tour withFilesIn(const QString &folder, const Tour &before, Tour tour, const JsonObject &answer) {
    QHash<qint64, QString> names;
    for (const auto &member : as::list(answer[u"documents"]).value_or(Json::List()))
        names.insert(member[u"id"].toInteger(), fileNameIn(member));
    QHash<qint64, SavedDocument> known;
    QSet<QString> taken;
    for (const auto &document : before.documents) {
        known.insert(document->id, *document);
        taken.insert(pathOf(*document));
    }
    for (auto &document : tour.documents) {
        const QString name = names.value(document->id);
        const SavedDocument mine = known.value(document->id);
        QString path = pathOf(mine);
        if (!hasFileOf(mine, *document, name) && safePathPart(name)) path = freePath(folder, name, taken);
        taken.insert(path);
        if (path == pathOf(*document)) continue;
        SavedDocument local = *document;
        local.uploadedFilePath = path;
        document = shared(std::move(local));
    }
    return tour;
}
