// Tours that the web service sent: headers of all tours, or whole ones.
#include "core/async/on_worker.h"
#include "core/log/debug_print.h"
#include "core/platform/atomic_file.h"
#include "core/platform/json_file.h"
#include "core/values/ids.h"
#include "features/tours/data/answered_tour.h"
#include "features/tours/data/kept_copy.h"
#include "features/tours/data/tour_desk.h"
#include "features/tours/data/tour_files.h"
#include "features/tours/domain/tour_join.h"

#include <QDir>
#include <QFileInfo>

namespace {

QString idOf(const Json &tour) { return tour[u"id"].isNull() ? QString() : tour[u"id"].text(); }

// What a header says of a tour; the rest of the tour stays as it is.
JsonObject headerOf(const JsonObject &answer) {
    static const QList<std::pair<QString, QString>> keys{
        {"name", {}},
        {"artist", {}},
        {"artistId", "artist_id"},
        {"startDate", "start_date"},
        {"endDate", "end_date"},
        {"tourManager", "tour_manager"},
        {"color", {}},
        {"ownerId", {}},
    };
    JsonObject header;
    for (const auto &[key, otherKey] : keys) {
        const Json &value = answer[key].isNull() ? answer[otherKey] : answer[key];
        if (!value.isNull()) header.set(key, value);
    }
    return header;
}

Tour withHeader(const Tour &tour, const JsonObject &header) {
    const Tour told = Tour::fromMap(header);
    Tour changed = tour;
    const auto take = [&](const char *key, auto member) {
        if (header.contains(QString(key))) changed.*member = told.*member;
    };
    take("name", &Tour::name);
    take("artist", &Tour::artist);
    take("artistId", &Tour::artistId);
    take("startDate", &Tour::startDate);
    take("endDate", &Tour::endDate);
    take("tourManager", &Tour::tourManager);
    take("color", &Tour::color);
    take("ownerId", &Tour::ownerId);
    return changed;
}

Tour joinRestored(const TourRef &mine, const CommonTour &common, const JsonObject &answer, const QString &filesFolder) {
    const Tour before = mine ? *mine : Tour();
    const JsonObject here = before.toMap();
    const bool isJoined = mine && !mine->isSummary && !common.kept.isEmpty();
    JsonObject theirs = toldBy(answer, isJoined ? common.kept : here);
    const JsonObject both = isJoined ? joinTours(common, here, theirs) : mine ? mergeTours(here, theirs) : theirs;
    return withFilesIn(filesFolder, before, Tour::fromMap(both), answer);
}

} // namespace

Task<> TourRepository::restoreFromSync(QString userId, Json::List tours, bool removeMissing, Moment requestedAt) {
    co_await *started;
    if (!safePathPart(userId)) co_return;
    QSet<QString> present;
    for (const Json &tour : tours) {
        const QString tourId = idOf(tour);
        if (!tour.isMap() || tourId.isEmpty()) continue;
        present.insert(tourId);
        if (ledger.isDeleted({userId, tourId})) {
            debugPrint("[REPO] Skipping mobile restore for deleted tour " + tourId);
            continue;
        }
        if (!safePathPart(tourId)) continue;
        const auto restore = [this, desk = deskOf({userId, tourId}), map = tour.map(), requestedAt] {
            return restoreInTurn(desk, map, requestedAt);
        };
        try {
            co_await inTurn(deskOf({userId, tourId}), restore);
        } catch (const std::runtime_error &error) { // one tour must not keep the others back
            debugPrint(QStringLiteral("[RESTORE] %1: %2").arg(tourId, QString::fromUtf8(error.what())));
        }
    }
    if (removeMissing && ledger.isComplete()) co_await removeToursBut(userId, present, requestedAt);
}

Task<> TourRepository::restoreInTurn(DeskRef desk, JsonObject theirs, Moment requestedAt) {
    const TourRef mine = co_await read(desk);
    if (desk->changedAt > requestedAt) co_return;
    if (mine && !mine->isSummary && ledger.isPending(desk->tour)) co_return; // goes up first
    if (isWholeTour(theirs))
        co_await restoreWhole(desk, theirs);
    else
        co_await restoreHeader(desk, theirs);
}

Task<> TourRepository::restoreHeader(DeskRef desk, JsonObject theirs) {
    const TourRef mine = co_await read(desk);
    if (!mine) {
        theirs.set("id", desk->tour.tourId);
        theirs.set("isSummary", true);
        if (!setAside(folderOf(desk->tour) + "/tour.json")) co_return;
        co_await store(desk, Tour::fromMap(theirs));
        co_return;
    }
    const JsonObject header = headerOf(theirs);
    const Tour changed = withHeader(*mine, header);
    if (changed == *mine) co_return;
    co_await store(desk, changed);
    co_await onWorker([header, changed, path = keptCopyOf(desk->tour)] {
        KeptCopy common = KeptCopy::read(path);
        if (!common.exists()) return;
        const JsonObject now = changed.toMap();
        for (const auto &member : header) common.kept.set(member.key, now[member.key]);
        common.write(path);
    });
}

Task<> TourRepository::restoreWhole(DeskRef desk, JsonObject theirs) {
    const TourRef mine = co_await read(desk);
    const QString folder = folderOf(desk->tour), files = folder + "/contracts";
    const auto join = [mine, theirs, fresh = desk->fresh, files, folder, path = keptCopyOf(desk->tour),
                       id = desk->tour.tourId] {
        if (!QDir().mkpath(files) || !QDir().mkpath(folder + "/data")) throw FileError(folder + ": it can't be made");
        if (!mine && !setAside(folder + "/tour.json"))
            throw FileError(folder + ": the damaged tour can't be set aside");
        Tour joined = joinRestored(mine, KeptCopy::read(path).common(fresh), theirs, files);
        joined.id = id;
        return joined;
    };
    const Tour joined = co_await onWorker(join);
    const bool isNews =
        !mine || !co_await onWorker([mine, joined] { return sameContent(mine->toMap(), joined.toMap()); });
    if (isNews) co_await store(desk, joined);
    co_await onWorker(
        [theirs, joined, path = keptCopyOf(desk->tour)] { KeptCopy{toldBy(theirs, joined.toMap()), {}}.write(path); });
    (void)fetchFiles(desk);
    const auto candidates = Tour::fromMap(theirs).discoveredVenues;
    if (!candidates.isEmpty())
        co_await appendVenuesToCsv(desk->tour.userId, desk->tour.tourId, "SyncedVenues.csv", candidates);
}

// Documents whose files are on the web service and not yet here.
Task<> TourRepository::fetchFiles(DeskRef desk) {
    if (!desk->latest) co_return;
    const QString folder = folderOf(desk->tour) + "/contracts/";
    for (const auto &document : desk->latest->documents) {
        const QString path = document->uploadedFilePath.value_or(QString()),
                      url = document->fileUrl.value_or(QString());
        if (url.isEmpty() || !path.startsWith(folder) || QFileInfo::exists(path)) continue;
        debugPrint("[RESTORE] Downloading file: " + url + " -> " + path);
        try {
            const HttpAnswer answer = co_await needs.http->send({.url = QUrl(url), .waitsOffline = false});
            co_await onWorker([path, answer] { writeFileAtomically(path, answer.body); });
            debugPrint("[RESTORE] Download success: " + QFileInfo(path).fileName());
        } catch (const HttpFailure &failure) {
            const QString why = failure.status() ? QString::number(failure.status()) : failure.message();
            debugPrint(QStringLiteral("[RESTORE] Download failed (%1): %2").arg(url, why));
        } catch (const FileError &error) {
            debugPrint(QStringLiteral("[RESTORE] Download error: ") + error.what());
        }
    }
}

// ---- tours that the web service has no more ----

Task<> TourRepository::removeToursBut(QString userId, QSet<QString> present, Moment requestedAt) {
    for (const TourRef &tour : co_await getTours(userId)) {
        if (present.contains(tour->id)) continue;
        const DeskRef desk = deskOf({userId, tour->id});
        co_await inTurn(desk, [this, desk, requestedAt] { return removeUnlessNeeded(desk, requestedAt); });
    }
}

Task<> TourRepository::removeUnlessNeeded(DeskRef desk, Moment requestedAt) {
    const QString tourId = desk->tour.tourId;
    if (desk->changedAt > requestedAt) co_return;
    if (ledger.isPending(desk->tour)) {
        debugPrint(
            QStringLiteral("[SYNC] Skipping deletion of local tour \"%1\" because it has a pending sync.").arg(tourId));
        co_return;
    }
    debugPrint(
        QStringLiteral("[SYNC] 🗑️ Removing local tour \"%1\" — deleted from cloud by another device.").arg(tourId));
    (void)co_await removeInTurn(desk);
}

// ---- loading on demand ----

Task<TourRef> TourRepository::ensureTourDetailsLoaded(QString userId, QString tourId) {
    co_await *started;
    if (!safePathPart(userId) || !safePathPart(tourId)) co_return {};
    const DeskRef desk = deskOf({userId, tourId});
    const TourRef mine = co_await read(desk);
    if (mine && !mine->isSummary) co_return mine;
    debugPrint("[REPO] 🚀 Lazy loading full tour details for " + tourId + "...");
    try {
        co_await loadContents(desk);
    } catch (const std::runtime_error &error) {
        debugPrint(QStringLiteral("[REPO] Error fetching full tour details for %1: %2")
                       .arg(tourId, QString::fromUtf8(error.what())));
    }
    co_return desk->latest;
}

Task<> TourRepository::loadContents(DeskRef desk) {
    const TourRef mine = co_await read(desk);
    if (mine && !mine->isSummary) co_return;
    if (ledger.isDeleted(desk->tour)) co_return;
    const Moment requestedAt = moment();
    std::optional<JsonObject> theirs;
    bool isUnknown = false;
    try {
        theirs = co_await needs.api->readTour(desk->tour.tourId);
    } catch (const HttpFailure &failure) {
        isUnknown = failure.status() == 404;
        if (!isUnknown) throw TourNotLoaded();
    }
    if (theirs && isWholeTour(*theirs)) {
        co_await inTurn(desk,
                        [this, desk, map = *theirs, requestedAt] { return restoreInTurn(desk, map, requestedAt); });
        co_return;
    }
    if (!mine) co_return;
    co_await inTurn(desk, [this, desk] { return takeAsWhole(desk); }); // there is no more of it anywhere
}

Task<> TourRepository::takeAsWhole(DeskRef desk) {
    if (!desk->latest || !desk->latest->isSummary) co_return;
    Tour whole = *desk->latest;
    whole.isSummary = false;
    co_await store(desk, whole);
}
