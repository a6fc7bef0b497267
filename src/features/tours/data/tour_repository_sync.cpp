// Uploads. Before one replaces the web service's copy of a tour, that copy is read and joined with the local tour, so
// that nobody's work is lost who changed the tour elsewhere.
#include "core/async/on_worker.h"
#include "core/log/debug_print.h"
#include "core/values/ids.h"
#include "features/tours/data/answered_tour.h"
#include "features/tours/data/kept_copy.h"
#include "features/tours/data/tour_desk.h"
#include "features/tours/domain/advance_answers.h"
#include "features/tours/domain/tour_join.h"
#include "features/tours/domain/venue_summary.h"

#include <QRandomGenerator>

namespace {

constexpr int noSuchTour = 404;

// Longer than any upload takes from reading the tour to replacing it.
constexpr std::chrono::seconds untilSettled(10);

struct Joined {
    Tour tour;
    JsonObject theirs; // empty when the web service has no such tour
    bool isChanged = false;
};

Joined joinForUpload(const Tour &mine, const CommonTour &common, const std::optional<JsonObject> &answer,
                     const QString &filesFolder) {
    if (!answer) return {mine, {}};
    const JsonObject here = mine.toMap();
    Joined joined{mine, toldBy(*answer, common.kept.isEmpty() ? here : common.kept)};
    if (common.kept.isEmpty()) {
        joined.tour.savedVenues = withAnswersOf(mine.savedVenues, Tour::fromMap(joined.theirs).savedVenues);
    } else if (!sameContent(joined.theirs, common.sent.isEmpty() ? common.kept : common.sent)) {
        const JsonObject both = joinTours(common, here, joined.theirs);
        if (!sameContent(both, here)) joined.tour = withFilesIn(filesFolder, mine, Tour::fromMap(both), *answer);
    }
    joined.isChanged = joined.tour != mine;
    return joined;
}

} // namespace

Task<> TourRepository::syncToCloud(QString userId, QString tourId) {
    co_await *started;
    const DeskRef desk = deskOf({userId, tourId});
    if (!co_await read(desk)) co_return;
    co_await ledger.setPending({desk->tour}, true);
    co_await upload(desk);
}

// Whoever asks while one runs gets that one: it goes on until the latest state has been uploaded.
Task<> TourRepository::upload(DeskRef desk) {
    if (!desk->isUploading) {
        desk->isUploading = true;
        desk->upload.emplace(uploadUntilCurrent(desk));
    }
    co_await *desk->upload;
}

Task<> TourRepository::uploadUntilCurrent(DeskRef desk) {
    bool goesOn = true;
    while (goesOn && ledger.isPending(desk->tour)) goesOn = co_await uploadOnce(desk);
    desk->isUploading = false;
}

// False when it has to wait for its next chance. A tour that changed meanwhile stays marked.
Task<bool> TourRepository::uploadOnce(DeskRef desk) {
    const auto isSignedIn = [this, desk] { return needs.signedInUserId() == desk->tour.userId; };
    if (!isSignedIn()) co_return false;
    try {
        const std::optional<JsonObject> theirs = co_await readTheirs(desk);
        const auto candidates = co_await processVenueData(desk->tour.userId, desk->tour.tourId);
        if (!isSignedIn()) co_return false;
        const auto prepare = [this, desk, theirs, candidates] { return prepareUpload(desk, theirs, candidates); };
        const std::optional<Upload> ready = co_await inTurn(desk, prepare);
        if (!ready) co_return false;
        debugPrint("[SYNC] Syncing payload to cloud...");
        const Sender sender{.userId = desk->tour.userId};
        const JsonObject answer =
            co_await needs.api->createTour(*ready->tour, ready->tour->ownerId.value_or(QString()), sender);
        co_await inTurn(desk, [this, desk, upload = *ready, answer] { return finishUpload(desk, upload, answer); });
        debugPrint("[SYNC] Success.");
        co_return true;
    } catch (const std::exception &error) {
        debugPrint(QStringLiteral("[SYNC] Failed: ") + error.what());
        co_return false;
    }
}

// The web service's copy; none when it has no such tour. Any other failure ends the upload: the venues' answers may
// exist only there.
Task<std::optional<JsonObject>> TourRepository::readTheirs(DeskRef desk) {
    std::exception_ptr problem;
    int status = 0;
    try {
        co_return co_await needs.api->readTour(desk->tour.tourId);
    } catch (const HttpFailure &failure) {
        status = failure.status();
        problem = std::current_exception();
    }
    if (status == noSuchTour) co_return std::nullopt;
    const bool isRefused = status >= 400 && status < 500;
    const bool wasThere =
        !isRefused || co_await onWorker([path = keptCopyOf(desk->tour)] { return KeptCopy::read(path).exists(); });
    if (wasThere) std::rethrow_exception(problem);
    co_return std::nullopt;
}

Task<std::optional<TourRepository::Upload>>
TourRepository::prepareUpload(DeskRef desk, std::optional<JsonObject> theirs, QList<Shared<Venue>> candidates) {
    TourRef mine = co_await read(desk);
    if (!mine) co_return std::nullopt;
    if (mine->isSummary && theirs) { // it was only ever a header: there is nothing to upload
        co_await restoreWhole(desk, *theirs);
        co_await ledger.setPending({desk->tour}, false);
        co_return std::nullopt;
    }
    const auto join = [mine, theirs, fresh = desk->fresh, path = keptCopyOf(desk->tour),
                       files = folderOf(desk->tour) + "/contracts"] {
        return joinForUpload(*mine, KeptCopy::read(path).common(fresh), theirs, files);
    };
    Joined joined = co_await onWorker(join);
    if (joined.tour.isSummary) { // the web service has none: this is all there is of the tour
        joined.tour.isSummary = false;
        joined.isChanged = true;
    }
    if (joined.isChanged) {
        mine = co_await store(desk, joined.tour);
        (void)fetchFiles(desk);
    }
    debugPrint(QStringLiteral("[SYNC] Preparing to sync tour: %1. Plans count: %2")
                   .arg(mine->name)
                   .arg(mine->tourPlans.size()));
    Tour payload = *mine;
    payload.discoveredVenues = discoveredVenuesWith(candidates, payload);
    const Upload upload{shared(payload), desk->revision};
    co_await onWorker([theirs = joined.theirs, upload, path = keptCopyOf(desk->tour)] {
        KeptCopy{theirs, toldBy(upload.tour->toMap(), {})}.write(path);
    });
    co_return upload;
}

Task<> TourRepository::finishUpload(DeskRef desk, Upload upload, JsonObject answer) {
    if (!desk->latest || desk->revision != upload.revision) co_return;
    struct Taken {
        std::optional<Tour> tour;
        JsonObject there;
    };
    const auto before = [path = keptCopyOf(desk->tour)] { return KeptCopy::read(path).kept; };
    const JsonObject was = desk->fresh ? desk->fresh->kept : co_await onWorker(before);
    const auto take = [mine = desk->latest, sent = upload.tour, answer, files = folderOf(desk->tour) + "/contracts"] {
        const JsonObject payload = toldBy(sent->toMap(), {});
        if (!isWholeTour(answer)) return Taken{{}, payload};
        const JsonObject there = toldBy(answer, payload);
        if (sameContent(there, toldBy(mine->toMap(), {}))) return Taken{{}, there};
        return Taken{withFilesIn(files, *mine, Tour::fromMap(there), answer), there};
    };
    const Taken taken = co_await onWorker(take);
    if (taken.tour) co_await store(desk, *taken.tour);
    co_await onWorker([there = taken.there, path = keptCopyOf(desk->tour)] { KeptCopy{there, {}}.write(path); });
    if (!was.isEmpty()) {
        desk->fresh = CommonTour{was, taken.there, true};
        (void)lookAgain(desk, desk->revision);
    }
    desk->changedAt = ++ticks;
    co_await ledger.setPending({desk->tour}, false);
}

// Two machines that upload in the same moment don't see each other, and the later upload wins. So the earlier one looks
// whether its work is still there.
Task<> TourRepository::lookAgain(DeskRef desk, quint64 revision) {
    const std::chrono::milliseconds apart(QRandomGenerator::global()->bounded(5000)); // else both would do it again
    co_await needs.clock->delay(untilSettled + apart);
    if (desk->revision != revision || desk->isUploading || !desk->latest || !desk->fresh) co_return;
    if (needs.signedInUserId() != desk->tour.userId) co_return;
    const auto theirs = co_await needs.api->fetchFullTour(desk->tour.tourId);
    if (!theirs || desk->revision != revision || !desk->fresh) co_return;
    const auto isThere = [theirs = *theirs, sent = desk->fresh->sent] {
        return sameContent(toldBy(theirs, sent), sent);
    };
    const bool isSettled = co_await onWorker(isThere);
    if (desk->revision != revision) co_return;
    if (isSettled) {
        desk->fresh.reset();
        co_return;
    }
    co_await ledger.setPending({desk->tour}, true);
    co_await upload(desk);
}

// ---- what waits ----

void TourRepository::networkChanged(const Connections &connections) {
    if (connections == lastConnections) return;
    lastConnections = connections;
    if (hasNetwork(connections)) (void)processPendingSyncs();
}

Task<> TourRepository::processPendingSyncs() {
    co_await *started;
    const QString userId = needs.signedInUserId();
    const QStringList waiting = ledger.pendingTours(userId);
    const QList<TourDeletion> deletions = ledger.deletionsToSend(userId);
    if (userId.isEmpty() || (waiting.isEmpty() && deletions.isEmpty())) co_return;
    debugPrint(QStringLiteral("[SYNC] 📶 Connectivity restored. Processing %1 pending syncs for user %2...")
                   .arg(waiting.size())
                   .arg(userId));
    for (const auto &tourId : waiting) {
        if (needs.signedInUserId() != userId) co_return;
        if (safePathPart(tourId)) co_await upload(deskOf({userId, tourId}));
    }
    for (const auto &deletion : deletions) {
        if (needs.signedInUserId() != userId) co_return;
        co_await sendDeletion(deletion);
    }
}

Task<> TourRepository::queueToursForSync(QString userId, QStringList tourIds) {
    co_await *started;
    QList<TourKey> tours;
    for (const auto &tourId : tourIds) tours << TourKey{userId, tourId};
    co_await ledger.setPending(tours, true);
    debugPrint("[REPO] Queued tours for sync: [" + tourIds.join(", ") + "]");
}

// An upload that is on its way would bring the tour back: it goes first.
Task<> TourRepository::sendDeletion(TourDeletion deletion) {
    const DeskRef desk = deskOf(deletion.tour);
    if (desk->isUploading) co_await *desk->upload;
    if (needs.signedInUserId() != deletion.tour.userId) co_return;
    bool hasArrived = true;
    try {
        co_await needs.api->deleteTour(deletion.tour.tourId, {deletion.tour.userId, deletion.actingUserId});
    } catch (const HttpFailure &failure) {
        hasArrived = failure.status() == noSuchTour;
        if (!hasArrived) debugPrint(QStringLiteral("Cloud delete failed, but masked locally: ") + failure.what());
    }
    if (hasArrived) co_await ledger.deletionArrived(deletion.tour);
}
