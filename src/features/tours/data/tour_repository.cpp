#include "features/tours/data/tour_repository.h"

#include "core/async/on_worker.h"
#include "core/log/debug_print.h"
#include "core/platform/atomic_file.h"
#include "core/values/ids.h"
#include "features/tours/data/kept_copy.h"
#include "features/tours/data/tour_desk.h"
#include "features/tours/data/tour_files.h"
#include "features/tours/data/tour_tree_swap.h"
#include "features/tours/domain/plan_dates.h"

#include <QDir>

namespace {

// The lists of a tour, untouched where an edit doesn't name them: reading them anew would make every record another
// one.
template<class Visit> void eachList(Visit visit) {
    visit("savedVenues", &Tour::savedVenues);
    visit("discoveredVenues", &Tour::discoveredVenues);
    visit("savedPressReleases", &Tour::savedPressReleases);
    visit("savedMedia", &Tour::savedMedia);
    visit("notes", &Tour::notes);
    visit("reminders", &Tour::reminders);
    visit("invoices", &Tour::invoices);
    visit("documents", &Tour::documents);
    visit("tourPlan", &Tour::tourPlans);
}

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
    if (!needs.connectivity) co_return;
    connect(needs.connectivity.get(), &Connectivity::changed, this, &TourRepository::networkChanged);
}

// A backup that took the place of a user's tours when the program ended still has to go up.
Task<> TourRepository::finishRestores() {
    const auto finish = [tours = needs.documents + "/tours"] {
        QList<std::pair<QString, QStringList>> restored;
        for (const QString &userId : TourTreeSwap::finishInterrupted(tours))
            restored.append({userId, QDir(tours + "/" + userId).entryList(QDir::Dirs | QDir::NoDotAndDotDot)});
        return restored;
    };
    for (const auto &[userId, tourIds] : co_await onWorker(finish)) co_await expectRestored(userId, tourIds);
}

Task<> TourRepository::expectRestored(QString userId, QStringList tourIds) {
    QList<TourKey> tours;
    for (const QString &tourId : tourIds) tours << TourKey{userId, tourId};
    co_await ledger.takeBackDeletions(userId, tourIds);
    co_await ledger.setPending(tours, true);
}

QString TourRepository::keyOf(const Desk &desk) { return desk.tour.text(); }
QString TourRepository::getToursDirectory(const QString &userId) const { return needs.documents + "/tours/" + userId; }
QString TourRepository::folderOf(const TourKey &tour) const {
    return getToursDirectory(tour.userId) + "/" + tour.tourId;
}
QString TourRepository::keptCopyOf(const TourKey &tour) const {
    return needs.documents + "/velquarin/common/" + tour.userId + "/" + tour.tourId + ".json";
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
    if (!desk->isRead) {
        const auto load = [files = TourFiles(folderOf(desk->tour))]() -> TourRef {
            auto tour = files.read();
            return tour ? shared(*std::move(tour)) : nullptr;
        };
        const TourRef found = co_await onWorker(load);
        if (!desk->isRead) desk->latest = found;
        desk->isRead = true;
    }
    co_return desk->latest;
}

Task<TourRef> TourRepository::getTour(QString userId, QString tourId) {
    co_await *started;
    if (!safePathPart(userId) || !safePathPart(tourId)) co_return {};
    co_return co_await read(deskOf({userId, tourId}));
}

Task<QList<TourRef>> TourRepository::getTours(QString userId) {
    co_await *started;
    if (!safePathPart(userId)) co_return {};
    const auto list = [path = getToursDirectory(userId)] {
        return QDir(path).entryList(QDir::Dirs | QDir::NoDotAndDotDot | QDir::Hidden, QDir::Unsorted);
    };
    const QStringList folders = co_await onWorker(list);
    QList<Task<TourRef>> reading;
    for (const auto &tourId : folders)
        if (safePathPart(tourId) && !ledger.isDeleted({userId, tourId})) reading << read(deskOf({userId, tourId}));
    QList<TourRef> tours;
    for (const auto &task : reading)
        if (const TourRef tour = co_await task) tours << tour;
    co_return tours;
}

// ---- changing ----

Task<TourRef> TourRepository::store(DeskRef desk, Tour tour) {
    const TourRef before = desk->latest, now = shared(std::move(tour));
    co_await onWorker(
        [files = TourFiles(folderOf(desk->tour)), before, now] { files.write(before ? *before : Tour(), *now); });
    desk->latest = now;
    desk->isRead = true;
    ++desk->revision;
    desk->changedAt = ++ticks;
    Q_EMIT tourStored(desk->tour.userId, now);
    co_return now;
}

Task<TourRef> TourRepository::changeInTurn(DeskRef desk, Change change) {
    const TourRef latest = co_await read(desk);
    if (!latest) co_return {};
    if (latest->isSummary) throw TourNotLoaded();
    Tour changed = change(*latest);
    if (changed == *latest) co_return latest;
    co_await ledger.setPending({desk->tour}, true);
    co_return co_await store(desk, std::move(changed));
}

Task<TourRef> TourRepository::change(QString userId, QString tourId, Change change) {
    co_await *started;
    const DeskRef desk = deskOf({userId, tourId});
    co_await loadContents(desk);
    const TourRef changed = co_await inTurn(desk, [this, desk, change] { return changeInTurn(desk, change); });
    if (changed && ledger.isPending(desk->tour)) (void)upload(desk);
    co_return changed;
}

Task<TourRef> TourRepository::createTour(QString userId, JsonObject fields, std::optional<QString> ownerId) {
    co_await *started;
    const DateTime now = needs.clock->now();
    qint64 number = now.milliseconds();
    while (desks.contains({userId, "tour_" + QString::number(number)})) ++number;
    const QString id = "tour_" + QString::number(number);
    JsonObject map{{"id", id}};
    if (ownerId) map.set("ownerId", *ownerId);
    map.set("createdAt", now.toIso());
    for (const auto &field : fields) map.set(field.key, field.value);
    map.set("id", id);
    map.set("isSummary", false); // else one without lists would count as a header
    const DeskRef desk = deskOf({userId, id});
    desk->isRead = true;
    const auto create = [this, desk, tour = Tour::fromMap(map)] { return store(desk, tour); };
    co_await ledger.setPending({desk->tour}, true);
    co_await onWorker([folder = folderOf(desk->tour)] {
        if (!QDir().mkpath(folder + "/data") || !QDir().mkpath(folder + "/contracts"))
            throw FileError(folder + ": it can't be made");
    });
    const TourRef tour = co_await inTurn(desk, create);
    (void)upload(desk);
    co_return tour;
}

Task<TourRef> TourRepository::editTour(QString userId, QString tourId, JsonObject changes) {
    return change(userId, tourId,
                  [changes](const Tour &tour) { return withPlanFittedToDates(withChanges(tour, changes)); });
}

Task<bool> TourRepository::removeInTurn(DeskRef desk) {
    const auto remove = [files = TourFiles(folderOf(desk->tour)), kept = keptCopyOf(desk->tour)] {
        if (!files.remove()) return false;
        KeptCopy::remove(kept);
        return true;
    };
    if (!co_await onWorker(remove)) co_return false;
    desk->latest = {};
    desk->isRead = true;
    ++desk->revision;
    desk->changedAt = ++ticks;
    Q_EMIT tourRemoved(desk->tour.userId, desk->tour.tourId);
    co_return true;
}

Task<bool> TourRepository::deleteTour(QString userId, QString tourId) {
    co_await *started;
    const DeskRef desk = deskOf({userId, tourId});
    if (!co_await inTurn(desk, [this, desk] { return removeInTurn(desk); })) {
        debugPrint("Failed to force delete directory: " + folderOf(desk->tour));
        co_return false;
    }
    debugPrint("Deleted tour directory: " + folderOf(desk->tour));
    const TourDeletion deletion{desk->tour, needs.actingUserId()};
    co_await ledger.addDeletion(deletion);
    co_await ledger.setPending({desk->tour}, false);
    (void)sendDeletion(deletion);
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

Task<> TourRepository::updateTourNotes(QString userId, QString tourId, QList<NoteText> notes) {
    co_await change(userId, tourId, [notes](Tour tour) {
        for (const auto &[title, content] : notes) {
            const auto found = std::find_if(tour.notes.begin(), tour.notes.end(),
                                            [&](const auto &note) { return note->title == title; });
            if (found == tour.notes.end()) {
                tour.notes << shared(TourNote{.title = title, .content = content});
                continue;
            }
            if ((*found)->content == content) continue;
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

Task<> TourRepository::holdTurn(Answer<void> hasTurn, Task<> until) {
    hasTurn.give();
    co_await until;
}

Task<> TourRepository::replaceTours(QString userId, QStringList tourIds, std::function<void()> swap) {
    co_await *started;
    (void)co_await getTours(userId);
    const Answer<void> isDone;
    QList<DeskRef> held;
    for (const auto &desk : std::as_const(desks))
        if (desk->tour.userId == userId) held << desk;
    for (const auto &desk : held) {
        const Answer<void> hasTurn;
        (void)inTurn(desk, [this, hasTurn, isDone] { return holdTurn(hasTurn, isDone.task()); });
        co_await hasTurn.task();
    }
    std::exception_ptr problem;
    try {
        co_await onWorker(swap);
        co_await expectRestored(userId, tourIds);
    } catch (...) {
        problem = std::current_exception();
    }
    for (const auto &desk : held) {
        desk->isRead = false;
        desk->latest = {};
        ++desk->revision;
        desk->changedAt = ++ticks;
    }
    isDone.give();
    if (problem) std::rethrow_exception(problem);
}

#include "moc_tour_repository.cpp"
