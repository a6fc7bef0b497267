#include "features/tours/data/answered_tour.h"

#include "features/tours/domain/tour_join.h"
#include "features/tours/domain/tour_lists.h"

#include "core/values/ids.h"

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

// An empty field may come as null. A list that does isn't told, and nobody has emptied it.
bool speaksOf(const JsonObject &answer, const QString &key, bool isList) {
    const auto has = [&](const QString &name) { return isList ? !answer[name].isNull() : answer.contains(name); };
    const QStringList others = otherKeysOf(key);
    return has(key) || std::any_of(others.begin(), others.end(), has);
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

bool isWholeTour(const JsonObject &answer) {
    constexpr std::array contents{u"tourPlan",     u"tour_plan", u"savedVenues",
                                  u"saved_venues", u"invoices",  u"documents"};
    return std::any_of(contents.begin(), contents.end(), [&](auto key) { return answer.contains(key); });
}

JsonObject toldBy(const JsonObject &answer, const JsonObject &otherwise) {
    JsonObject map = asTold(Tour::fromMap(answer));
    for (const auto &member : otherwise)
        if (!speaksOf(answer, member.key, member.value.isList())) map.set(member.key, member.value);
    map.set("isSummary", false);
    return map;
}

JsonObject asTold(const Tour &tour) {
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
    for (const auto &member : answer[u"documents"].list()) names.insert(member[u"id"].toInteger(), fileNameIn(member));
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
