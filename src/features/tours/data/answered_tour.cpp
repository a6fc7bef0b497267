#include "features/tours/data/answered_tour.h"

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

bool speaksOf(const JsonObject &answer, const QString &key) {
    const auto has = [&answer](const QString &name) { return !answer[name].isNull(); };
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
    JsonObject map = Tour::fromMap(answer).toMap();
    for (const auto &member : otherwise)
        if (!speaksOf(answer, member.key)) map.set(member.key, member.value);
    map.set("isSummary", false);
    map.set("documents", withoutPaths(map[u"documents"]));
    return map;
}

Tour withFilesIn(const QString &folder, const Tour &before, Tour tour, const JsonObject &answer) {
    QHash<qint64, std::optional<QString>> paths;
    for (const auto &member : answer[u"documents"].list()) {
        const QString name = lastPart(member[u"uploadedFilePath"].toString());
        if (member[u"fileUrl"].isText() && safePathPart(name))
            paths.insert(SavedDocument::fromMap(member).id, folder + "/" + name);
    }
    for (const auto &document : before.documents) paths.insert(document->id, document->uploadedFilePath);
    for (auto &document : tour.documents) {
        const auto path = paths.value(document->id);
        if (document->uploadedFilePath == path) continue;
        SavedDocument local = *document;
        local.uploadedFilePath = path;
        document = shared(std::move(local));
    }
    return tour;
}
