#include "features/tours/data/tour_repository.h"

#include "core/async/on_worker.h"
#include "core/log/debug_print.h"
#include "core/platform/atomic_file.h"
#include "core/platform/json_file.h"
#include "core/values/ids.h"
#include "features/tours/data/tour_desk.h"
#include "features/tours/data/tour_lists.h"
#include "features/tours/domain/plan_dates.h"

#include <QDir>

namespace {

// Lists that an edit doesn't name stay as they are: reading them anew would make every record another one.
Tour withChanges(const Tour &tour, const JsonObject &changes) {
    Tour base = tour;
    eachList([&](const char *, auto list) { base.*list = {}; });
    JsonObject map = base.toMap();
    for (const auto &change : changes) map.set(change.key, change.value);
    map.set("id", tour.id);
    Tour changed = Tour::fromMap(map);
    eachList([&](const char *key, auto list) {
        if (!changes.contains(QString(key))) changed.*list = tour.*list;
    });
    return changed;
}

enum class Which { All, Whole };

QList<TourKey> toursIn(const QString &tree, const QString &userId, Which which) {
    QList<TourKey> tours;
    const QString folder = tree + "/" + userId + "/";
    for (const QString &tourId : QDir(folder).entryList(QDir::Dirs | QDir::NoDotAndDotDot)) {
        const auto tour = TourFiles(folder + tourId).read().tour;
        if (tour && (which == Which::All || !tour->isSummary)) tours << TourKey{userId, tourId};
    }
    return tours;
}

template<class T, class Same> void removeAll(Records<T> &records, Same same) {
    records.removeIf([&same](const Shared<T> &record) { return same(*record); });
}

} // namespace

TourRepository::TourRepository(Needs given) : needs(std::move(given)), ledger(needs.documents + "/velquarin") {
    started.emplace(start());
}

TourRepository::~TourRepository() = default;

Task<> TourRepository::start() {
    co_await ledger.load();
    co_await finishRestores();
    if (!ledger.knowsPending()) co_await markAllTours().finish();
    if (!needs.connectivity) co_return;
    connect(needs.connectivity.get(), &Connectivity::changed, this, &TourRepository::networkChanged);
}

// A backup may have taken the place of a user's tours when the program ended.
Task<> TourRepository::finishRestores() {
    const auto carryOut = [tree = needs.documents + "/tours"] { return TourTreeSwap::carryOutInterrupted(tree); };
    for (const QString &userId : co_await onWorker(carryOut)) co_await finishRestore(userId);
}

// Restored tours are no longer deleted, and those that wait for their upload go up as they are.
Task<> TourRepository::finishRestore(QString userId) {
    const QString tree = needs.documents + "/tours", copies = needs.documents + "/velquarin/common/" + userId;
    co_await ledger.takeBackDeletions(co_await onWorker([tree, userId] { return toursIn(tree, userId, Which::All); }));
    co_await onWorker([tree, userId, copies] {
        QDir(copies).removeRecursively();
        TourTreeSwap(tree, userId).finish();
    });
}

// Nobody knows any more which of them have never been uploaded: the next synchronisation would remove those.
Task<> TourRepository::markAllTours() {
    co_await ledger.addPending(co_await onWorker([tree = needs.documents + "/tours"] {
        QList<TourKey> whole;
        for (const QString &userId : QDir(tree).entryList(QDir::Dirs | QDir::NoDotAndDotDot))
            whole << toursIn(tree, userId, Which::Whole);
        return whole;
    }));
}

Task<> TourRepository::ready() {
    co_await *started;
    while (replacement) co_await replacement->task();
}

QString TourRepository::keyOf(const Desk &desk) { return desk.tour.text(); }
QString TourRepository::getToursDirectory(const QString &userId) const { return needs.documents + "/tours/" + userId; }
QString TourRepository::folderOf(const TourKey &tour) const {
    return getToursDirectory(tour.userId) + "/" + tour.tourId;
}
QString TourRepository::copiesOf(const TourKey &tour) const {
    return needs.documents + "/velquarin/common/" + tour.userId + "/" + tour.tourId;
}

TourRepository::DeskRef TourRepository::deskOf(const TourKey &tour) {
    if (!safePathPart(tour.userId) || !safePathPart(tour.tourId))
        throw ReadError("No folder can have the name of this tour: " + tour.text());
    auto &desk = desks[tour];
    if (!desk) desk = std::make_shared<Desk>(Desk{.tour = tour});
    return desk;
}

// ---- reading ----

Task<TourRef> TourRepository::read(DeskRef desk) {
    while (!desk->isRead) {
        const quint64 revision = desk->revision;
        const auto found = co_await onWorker([files = TourFiles(folderOf(desk->tour))] { return files.read(); });
        if (desk->isRead || desk->revision != revision) continue;
        desk->latest = found.tour;
        desk->lost = found.lost;
        desk->isRead = true;
    }
    co_return desk->latest;
}

Task<TourRef> TourRepository::getTour(QString userId, QString tourId) {
    co_await ready();
    if (!safePathPart(userId) || !safePathPart(tourId)) co_return {};
    co_return co_await read(deskOf({userId, tourId}));
}

Task<QList<TourRef>> TourRepository::getTours(QString userId) {
    co_await ready();
    if (!safePathPart(userId)) co_return {};
    const auto list = [path = getToursDirectory(userId)] {
        return QDir(path).entryList(QDir::Dirs | QDir::NoDotAndDotDot | QDir::Hidden, QDir::Unsorted);
    };
    const QStringList folders = co_await onWorker(list);
    QList<Task<TourRef>> reading;
    for (const auto &tourId : folders)
        if (safePathPart(tourId) && !ledger.isDeleted({userId, tourId})) reading << read(deskOf({userId, tourId}));
    for (const auto &task : reading) co_await task;
    QList<TourRef> tours; // as they are now: some may have changed, come or gone while others were read
    QSet<TourKey> listed;
    const auto add = [&](const TourKey &key) {
        const DeskRef desk = desks.value(key);
        if (desk && desk->latest && !listed.contains(key) && !ledger.isDeleted(key)) tours << desk->latest;
        listed << key;
    };
    for (const auto &tourId : folders) add({userId, tourId});
    for (const auto &desk : std::as_const(desks))
        if (desk->tour.userId == userId) add(desk->tour);
    co_return tours;
}

// ---- changing ----

Task<TourRef> TourRepository::store(DeskRef desk, TourRef tour) {
    const TourFiles files(folderOf(desk->tour));
    const auto write = [files, before = desk->latest, lost = desk->lost, tour] {
        files.write(before ? *before : Tour(), *tour);
        files.setAside(lost);
    };
    const Task<> writing = onWorker(write);
    co_await writing.finish();
    ++desk->revision;
    try {
        co_await writing;
    } catch (const FileError &) { // some of it may be on the disk
        desk->isRead = false;
        throw;
    }
    desk->latest = tour;
    desk->lost.clear();
    desk->isRead = true;
    desk->changedAt = ++ticks;
    Q_EMIT tourStored(desk->tour.userId, tour);
    co_return tour;
}

Task<TourRef> TourRepository::changeInTurn(DeskRef desk, Change change) {
    const TourRef latest = co_await read(desk);
    if (!latest) co_return {};
    if (!desk->isWhole()) throw TourNotLoaded();
    const qsizetype earlier = desk->refused.size();
    Tour changed = *latest;
    for (const Change &refused : std::as_const(desk->refused)) changed = refused(std::move(changed));
    changed = change(std::move(changed));
    TourRef stored = latest;
    if (changed != *latest) {
        co_await ledger.addPending({desk->tour});
        stored = co_await store(desk, shared(std::move(changed)));
    }
    desk->refused.remove(0, earlier);
    co_return stored;
}

Task<TourRef> TourRepository::change(QString userId, QString tourId, Change change) {
    co_await ready();
    const DeskRef desk = deskOf({userId, tourId});
    const Task<TourRef> task = changeSoon(desk, change);
    if (!isEnding) forgetEnded();
    begun << Begun{desk, change, task};
    co_return co_await task;
}

Task<TourRef> TourRepository::changeSoon(DeskRef desk, Change change) {
    if (!co_await read(desk)) co_return {};
    co_await loadContents(desk);
    const TourRef changed = co_await inTurn(desk, [this, desk, change] { return changeInTurn(desk, change); });
    if (changed && ledger.isPending(desk->tour)) (void)upload(desk);
    co_return changed;
}

void TourRepository::forgetEnded() { // whoever asked for them knows how they went
    begun.removeIf([](const Begun &each) { return each.task.ready(); });
}

Task<> TourRepository::written() {
    forgetEnded();
    isEnding = true;
    co_await ready(); // for which others may wait before they begin
    while (!begun.isEmpty()) {
        const Begun next = begun.takeFirst();
        co_await next.task.finish();
        try {
            (void)next.task.result();
        } catch (const std::exception &) {
            next.desk->refused << next.change;
        }
    }
    isEnding = false;
    co_await turns.idle();
    co_await venueFiles.idle();
    for (const DeskRef &desk : desks.values())
        if (!desk->refused.isEmpty())
            co_await changeSoon(desk, [](const Tour &tour) { return tour; }); // brings the refused ones along
}

Task<TourRef> TourRepository::createTour(QString userId, JsonObject fields, std::optional<QString> ownerId) {
    co_await ready();
    const DateTime now = needs.clock->now();
    JsonObject map;
    if (ownerId) map.set("ownerId", *ownerId);
    map.set("createdAt", now.toIso());
    for (const auto &field : fields) map.set(field.key, field.value);
    map.set("isSummary", false); // else one without lists would count as a header
    for (qint64 number = now.milliseconds();; ++number) {
        const TourKey key{userId, "tour_" + QString::number(number)};
        if (desks.contains(key)) continue;
        map.set("id", key.tourId);
        const DeskRef desk = deskOf(key);
        const TourRef tour = shared(Tour::fromMap(map));
        if (!co_await inTurn(desk, [this, desk, tour] { return createInTurn(desk, tour); })) continue;
        (void)upload(desk);
        co_return tour;
    }
}

// None when there is or was another one with this id.
Task<TourRef> TourRepository::createInTurn(DeskRef desk, TourRef tour) {
    if (co_await read(desk) || ledger.isDeleted(desk->tour)) co_return {};
    co_await ledger.addPending({desk->tour});
    co_await makeFolder(desk);
    co_return co_await store(desk, tour);
}

Task<> TourRepository::makeFolder(DeskRef desk) {
    return onWorker([folder = folderOf(desk->tour)] {
        if (!QDir().mkpath(folder + "/data") || !QDir().mkpath(folder + "/contracts"))
            throw FileError(folder + ": it can't be made");
        for (const char *left : {"tour.json", "tourPlans.json", "documents.json", "invoices.json"}) // of a damaged tour
            if (!setAside(folder + "/" + left)) throw FileError(folder + ": " + left + " can't be set aside");
    });
}

Task<TourRef> TourRepository::editTour(QString userId, QString tourId, JsonObject changes) {
    return change(userId, tourId,
                  [changes](const Tour &tour) { return withPlanFittedToDates(withChanges(tour, changes)); });
}

Task<bool> TourRepository::removeInTurn(DeskRef desk) {
    const auto remove = [files = TourFiles(folderOf(desk->tour)), copies = KeptCopies(copiesOf(desk->tour))] {
        if (!files.remove()) return false;
        copies.remove();
        return true;
    };
    if (!co_await onWorker(remove)) co_return false;
    desk->latest = {};
    desk->lost.clear();
    desk->isRead = true;
    ++desk->revision;
    desk->changedAt = ++ticks;
    Q_EMIT tourRemoved(desk->tour.userId, desk->tour.tourId);
    co_return true;
}

// Nothing may restore the tour between its removal and the mark that it was deleted.
Task<bool> TourRepository::deleteInTurn(DeskRef desk) {
    if (!co_await removeInTurn(desk)) co_return false;
    co_await ledger.addDeletion({desk->tour, needs.actingUserId()});
    co_await ledger.removePending(desk->tour);
    co_return true;
}

Task<bool> TourRepository::deleteTour(QString userId, QString tourId) {
    co_await ready();
    const DeskRef desk = deskOf({userId, tourId});
    if (!co_await inTurn(desk, [this, desk] { return deleteInTurn(desk); })) {
        debugPrint("Failed to force delete directory: " + folderOf(desk->tour));
        co_return false;
    }
    debugPrint("Deleted tour directory: " + folderOf(desk->tour));
    (void)sendDeletion(desk->tour);
    co_return true;
}

// ---- plans, documents, invoices, notes ----

Task<Records<TourPlan>> TourRepository::getTourPlans(QString userId, QString tourId) {
    const TourRef tour = co_await getTour(userId, tourId);
    co_return tour ? tour->tourPlans : Records<TourPlan>();
}

Task<> TourRepository::saveTourPlans(QString userId, QString tourId, Records<TourPlan> plans) {
    debugPrint(QStringLiteral("[REPO] Saving %1 tour plans locally for tour %2").arg(plans.size()).arg(tourId));
    co_await change(userId, tourId, [plans](Tour tour) {
        tour.tourPlans = plans;
        return tour;
    });
}

Task<Records<SavedDocument>> TourRepository::getSavedDocuments(QString userId, QString tourId) {
    const TourRef tour = co_await getTour(userId, tourId);
    co_return tour ? tour->documents : Records<SavedDocument>();
}

Task<> TourRepository::saveDocument(QString userId, QString tourId, SavedDocument document) {
    co_await change(userId, tourId, [document](Tour tour) {
        removeAll(tour.documents, [&](const SavedDocument &other) { return other.id == document.id; });
        tour.documents << shared(document);
        return tour;
    });
}

Task<> TourRepository::deleteDocument(QString userId, QString tourId, qint64 documentId) {
    co_await change(userId, tourId, [documentId](Tour tour) {
        removeAll(tour.documents, [&](const SavedDocument &document) { return document.id == documentId; });
        return tour;
    });
}

Task<Records<Invoice>> TourRepository::getSavedInvoices(QString userId, QString tourId) {
    const TourRef tour = co_await getTour(userId, tourId);
    co_return tour ? tour->invoices : Records<Invoice>();
}

Task<> TourRepository::saveInvoice(QString userId, QString tourId, Invoice invoice) {
    co_await change(userId, tourId, [invoice](Tour tour) {
        removeAll(tour.invoices, [&](const Invoice &other) { return other.invoiceNumber == invoice.invoiceNumber; });
        tour.invoices << shared(invoice);
        return tour;
    });
}

Task<> TourRepository::deleteInvoice(QString userId, QString tourId, QString invoiceNumber) {
    co_await change(userId, tourId, [invoiceNumber](Tour tour) {
        removeAll(tour.invoices, [&](const Invoice &invoice) { return invoice.invoiceNumber == invoiceNumber; });
        return tour;
    });
}

Task<> TourRepository::markInvoiceStatus(QString userId, QString tourId, QString invoiceNumber) {
    co_await change(userId, tourId, [invoiceNumber](Tour tour) {
        const auto isMeant = [&](const Shared<Invoice> &invoice) { return invoice->invoiceNumber == invoiceNumber; };
        const auto found = std::find_if(tour.invoices.begin(), tour.invoices.end(), isMeant);
        if (found == tour.invoices.end() || (*found)->sent) return tour;
        Invoice sent = **found;
        sent.sent = true;
        *found = shared(std::move(sent));
        return tour;
    });
}

Task<> TourRepository::updateTourNotes(QString userId, QString tourId, QList<NoteText> notes, Existing existing) {
    co_await change(userId, tourId, [notes, existing](Tour tour) {
        for (const auto &[title, content] : notes) {
            const auto found = std::find_if(tour.notes.begin(), tour.notes.end(),
                                            [&](const auto &note) { return note->title == title; });
            if (found == tour.notes.end()) {
                tour.notes << shared(TourNote{.title = title, .content = content});
                continue;
            }
            if (existing == Existing::Keep || (*found)->content == content) continue;
            TourNote note = **found;
            note.content = content;
            *found = shared(std::move(note));
        }
        return tour;
    });
}

Task<> TourRepository::updateTourNote(QString userId, QString tourId, QString title, QString content) {
    return updateTourNotes(userId, tourId, {{title, content}});
}

// ---- the whole tree ----

Task<> TourRepository::replaceTours(QString userId, QStringList toUpload, TourTreeSwap swap) {
    co_await ready();
    const Answer<void> isOver;
    replacement = isOver;
    co_await turns.idle();
    const Task<> replacing = replaceFiles(userId, toUpload, swap);
    co_await replacing.finish();
    for (const auto &desk : std::as_const(desks)) {
        if (desk->tour.userId != userId) continue;
        desk->latest = {};
        desk->isRead = false;
        ++desk->revision;
        desk->changedAt = ++ticks;
    }
    replacement.reset();
    isOver.give();
    co_await replacing;
}

Task<> TourRepository::replaceFiles(QString userId, QStringList toUpload, TourTreeSwap swap) {
    QList<TourKey> tours;
    for (const QString &tourId : toUpload) tours << TourKey{userId, tourId};
    co_await ledger.addPending(tours); // while there is a way back: the disk may refuse it
    co_await onWorker([swap] { swap.carryOut(); });
    for (const QString &tourId : ledger.pendingTours(userId)) // what waited there is gone
        if (!toUpload.contains(tourId)) co_await ledger.removePending({userId, tourId});
    co_await finishRestore(userId);
}

#include "moc_tour_repository.cpp"
