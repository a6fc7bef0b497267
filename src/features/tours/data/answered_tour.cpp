#include "features/tours/data/answered_tour.h"

#include "features/tours/domain/tour_join.h"
#include "features/tours/domain/tour_lists.h"

#include "core/values/ids.h"

#include <QRegularExpression>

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
    QHash<qint64, std::optional<QString>> paths;
    for (const auto &member : answer[u"documents"].list()) {
        const QString name = lastPart(member[u"uploadedFilePath"].toString());
        if (member[u"fileUrl"].isText() && safePathPart(name))
            paths.insert(member[u"id"].toInteger(), folder + "/" + name);
    }
    for (const auto &document : before.documents) paths.insert(document->id, document->uploadedFilePath);
    for (auto &document : tour.documents) {
        const auto path = paths.value(document->id);
        if (!document->uploadedFilePath.value_or(QString()).isEmpty() || !path) continue;
        SavedDocument local = *document;
        local.uploadedFilePath = path;
        document = shared(std::move(local));
    }
    return tour;
}
