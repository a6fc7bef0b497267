#include "features/tours/data/sync_ledger.h"

#include "core/async/on_worker.h"
#include "core/log/debug_print.h"
#include "core/platform/atomic_file.h"
#include "core/platform/json_file.h"

namespace {

const QString pendingFile = "pending_syncs.json", deletedFile = "deleted_tours.json",
              ownersFile = "tour_deletions.json";

// None when the file is missing or damaged, which is then kept under another name.
std::optional<Json::List> readEntries(const QString &path, bool (*isEntry)(const Json &)) {
    const JsonFile stored = JsonFile::read(path);
    if (stored.state == JsonFile::Missing) return {};
    const Json::List &entries = stored.content.list();
    if (stored.content.isList() && std::all_of(entries.begin(), entries.end(), isEntry)) return entries;
    debugPrint("[REPO] Error loading pending syncs: " + path + " " + stored.problem);
    setAside(path);
    return {};
}

void logFailure(const FileError &error) {
    debugPrint(QStringLiteral("[REPO] Error saving pending syncs: ") + error.what());
}

bool isText(const Json &entry) { return entry.isText(); }
bool isDeletion(const Json &entry) { return entry[u"userId"].isText() && entry[u"tourId"].isText(); }

void addTexts(QStringList &texts, const std::optional<Json::List> &found) {
    for (const auto &entry : found.value_or(Json::List()))
        if (!texts.contains(entry.toString())) texts << entry.toString();
}

} // namespace

Task<> SyncLedger::load() {
    struct Found {
        std::optional<Json::List> pending, deleted, owners;
    };
    const Found found = co_await onWorker([in = folder] {
        return Found{readEntries(in + "/" + pendingFile, &isText), readEntries(in + "/" + deletedFile, &isText),
                     readEntries(in + "/" + ownersFile, &isDeletion)};
    });
    pendingKnown = found.pending.has_value();
    addTexts(pending, found.pending);
    if (pendingKnown) writtenPending = pending;
    addTexts(deletedIds, found.deleted);
    for (const auto &entry : found.owners.value_or(Json::List())) {
        const QString userId = entry[u"userId"].toString(), tourId = entry[u"tourId"].toString();
        deletions.append({{userId, tourId}, entry[u"actingUserId"].toString(), entry[u"arrived"].toBool()});
        if (!deletedIds.contains(tourId)) deletedIds << tourId;
    }
}

Task<> SyncLedger::save(QString file, Json content) {
    const auto write = [path = folder + "/" + file, content = std::move(content)] {
        return onWorker([path, content] { writeFileAtomically(path, content.toUtf8()); });
    };
    co_await writes.run(file, write);
}

QStringList SyncLedger::pendingTours(const QString &userId) const {
    QStringList tours;
    for (const auto &key : pending) {
        const QStringList parts = key.split('|');
        if (parts.size() == 2 && parts[0] == userId) tours << parts[1];
    }
    return tours;
}

Task<> SyncLedger::savePending() {
    return writes.run(pendingFile, [this] { return writePending(); });
}

Task<> SyncLedger::writePending() {
    const QStringList now = pending;
    if (now == writtenPending) co_return;
    co_await onWorker([path = folder + "/" + pendingFile, now] { writeFileAtomically(path, Json(now).toUtf8()); });
    writtenPending = now;
}

Task<> SyncLedger::addPending(QList<TourKey> tours) {
    for (const auto &tour : tours)
        if (!isPending(tour)) pending << tour.text();
    co_await savePending();
}

Task<> SyncLedger::removePending(TourKey tour) {
    pending.removeAll(tour.text());
    try {
        co_await savePending();
    } catch (const FileError &error) { // what stays marked is looked at once more
        logFailure(error);
    }
}

bool SyncLedger::isDeleted(const TourKey &tour) const {
    if (!deletedIds.contains(tour.tourId)) return false;
    bool ownerKnown = false;
    for (const auto &deletion : deletions) {
        if (deletion.tour == tour) return true;
        ownerKnown |= deletion.tour.tourId == tour.tourId;
    }
    return !ownerKnown;
}

bool SyncLedger::hasArrived(const TourKey &tour) const {
    return std::ranges::any_of(deletions, [&](const TourDeletion &each) { return each.tour == tour && each.arrived; });
}

QList<TourDeletion> SyncLedger::deletionsOf(const QString &userId) const {
    QList<TourDeletion> theirs = deletions;
    theirs.removeIf([&](const TourDeletion &deletion) { return deletion.tour.userId != userId; });
    return theirs;
}

QList<TourDeletion> SyncLedger::deletionsToSend(const QString &userId) const {
    QList<TourDeletion> open = deletionsOf(userId);
    open.removeIf([](const TourDeletion &deletion) { return deletion.arrived; });
    return open;
}

Json::List SyncLedger::owners() const {
    Json::List owners;
    for (const auto &deletion : deletions)
        owners << JsonObject{{"userId", deletion.tour.userId},
                             {"tourId", deletion.tour.tourId},
                             {"actingUserId", deletion.actingUserId},
                             {"arrived", deletion.arrived}};
    return owners;
}

Task<> SyncLedger::saveDeletions() {
    try {
        co_await save(ownersFile, owners()); // first: without an owner an id is hidden from everybody
        co_await save(deletedFile, deletedIds);
    } catch (const FileError &error) {
        logFailure(error);
    }
}

Task<> SyncLedger::addDeletion(TourDeletion deletion) {
    if (!isDeleted(deletion.tour)) deletions << deletion;
    if (!deletedIds.contains(deletion.tour.tourId)) deletedIds << deletion.tour.tourId;
    co_await saveDeletions();
}

Task<> SyncLedger::deletionArrived(TourKey tour) {
    for (auto &deletion : deletions)
        if (deletion.tour == tour) deletion.arrived = true;
    co_await saveDeletions();
}

Task<> SyncLedger::takeBackDeletions(QList<TourKey> tours) {
    const auto before = std::pair(deletions, deletedIds);
    deletions.removeIf([&](const TourDeletion &deletion) { return tours.contains(deletion.tour); });
    for (const auto &tour : tours) {
        const auto isSame = [&](const TourDeletion &deletion) { return deletion.tour.tourId == tour.tourId; };
        if (std::none_of(deletions.begin(), deletions.end(), isSame)) deletedIds.removeAll(tour.tourId);
    }
    if (before == std::pair(deletions, deletedIds)) co_return;
    try {
        co_await save(deletedFile, deletedIds);
        co_await save(ownersFile, owners());
    } catch (const FileError &) {
        std::tie(deletions, deletedIds) = before;
        throw;
    }
}
