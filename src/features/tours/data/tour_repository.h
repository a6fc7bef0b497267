#pragma once
// The one store of the users' tours on this machine.
//
// A tour changes in one way: change() hands a function the latest stored tour and stores what it returns. Changes of
// one tour follow each other; each is on disk when its task is done, is told by tourStored, and is then uploaded in the
// background. What can't be uploaded now stays marked and goes up later: a failed upload is never a failed change.
//
// Changes throw FileError when the disk refuses, and TourNotLoaded when only a part of the tour is here and the rest
// can't be fetched. A tour that isn't there gives nothing.
#include "core/async/clock.h"
#include "core/async/serial_queue.h"
#include "core/platform/connectivity.h"
#include "core/services/api_service.h"
#include "features/tours/data/sync_ledger.h"
#include "features/tours/data/tour_tree_swap.h"
#include "features/tours/data/venue_files.h"
#include "features/tours/domain/tour.h"

#include <QHash>

using TourRef = Shared<Tour>;
struct CloudCopy;
template<class T> class FreedOnWorker;
struct JoinedTour;
struct LocalTour;
struct TourUpload;

struct TourNotLoaded : std::runtime_error {
    TourNotLoaded()
        : std::runtime_error("The whole tour isn't on this computer yet. Connect to the internet and try again.") {}
};

class TourRepository : public QObject {
    Q_OBJECT
public:
    struct Needs {
        std::shared_ptr<ApiService> api;
        std::shared_ptr<HttpClient> http; // for files that lie at public addresses
        std::shared_ptr<Connectivity> connectivity;
        std::shared_ptr<Clock> clock;
        QString documents;                       // the user's documents folder
        std::function<QString()> signedInUserId; // empty while nobody is signed in
        std::function<QString()> actingUserId;   // on whose behalf
    };
    explicit TourRepository(Needs needs);
    ~TourRepository() override;

    QString getToursDirectory(const QString &userId) const;

    Task<TourRef> getTour(QString userId, QString tourId);
    Task<QList<TourRef>> getTours(QString userId); // in the order of the file system

    using Change = std::function<Tour(Tour latest)>;
    Task<TourRef> change(QString userId, QString tourId, Change change);

    Task<TourRef> createTour(QString userId, JsonObject fields, std::optional<QString> ownerId = {});
    Task<TourRef> editTour(QString userId, QString tourId, JsonObject changes); // keys of the local encoding
    Task<bool> deleteTour(QString userId, QString tourId);

    // Lists of a tour. Each writes the whole list or one entry, found as the name says.
    Task<Records<TourPlan>> getTourPlans(QString userId, QString tourId);
    Task<> saveTourPlans(QString userId, QString tourId, Records<TourPlan> plans);
    Task<Records<SavedDocument>> getSavedDocuments(QString userId, QString tourId);
    Task<> saveDocument(QString userId, QString tourId, SavedDocument document); // goes to the end
    Task<> deleteDocument(QString userId, QString tourId, qint64 documentId);
    Task<Records<Invoice>> getSavedInvoices(QString userId, QString tourId);
    Task<> saveInvoice(QString userId, QString tourId, Invoice invoice); // goes to the end
    Task<> deleteInvoice(QString userId, QString tourId, QString invoiceNumber);
    Task<> markInvoiceStatus(QString userId, QString tourId, QString invoiceNumber); // as sent

    struct NoteText {
        QString title, content;
    };
    enum class Existing { Replace, Keep };
    Task<> updateTourNotes(QString userId, QString tourId, QList<NoteText> notes, // made where the title is new
                           Existing existing = Existing::Replace);
    Task<> updateTourNote(QString userId, QString tourId, QString title, QString content);

    // Venues of a tour, found by Venue::key().
    Task<> addDiscoveredVenuesToTour(QString userId, QString tourId, QList<Shared<Venue>> venues);
    Task<> saveVenuesToTour(QString userId, QString tourId, QList<Shared<Venue>> venues);
    Task<> updateSavedVenue(QString userId, QString tourId, Venue venue);
    Task<> updateVenueDatesAndSchedule(QString userId, QString tourId, QString venueKey, Venue venue);
    Task<> deleteSavedVenue(QString userId, QString tourId, QString venueKey);

    // Venues found for a tour lie in files of their own, see VenueFiles.
    Task<QList<Shared<Venue>>> processVenueData(QString userId, QString tourId); // each once, the most mentioned first
    Task<> appendVenuesToCsv(QString userId, QString tourId, QString fileName, QList<Shared<Venue>> venues);
    Task<> updateCsvsWithEnrichedData(QString userId, QString tourId);
    Task<VenuesByKey> readTourVenueCache(QString userId, QString tourId);
    Task<> updateVenuesInTourCache(QString userId, QString tourId, VenuesByKey venues);
    Task<> saveVenueDiscoveryData(QString userId, QString tourId, QList<Shared<Venue>> venues); // as candidates
    Task<> saveLeadsToDiscovery(QString userId, QString tourId, QList<Shared<Venue>> venues);
    Task<> deleteArtistCsv(QString userId, QString tourId, QString artistName);
    Task<> clearAllArtistData(QString userId, QString tourId);

    // ---- in step with the web service ----

    // Done when the web service has the tour as it is then, or when it waits for its next chance. Never fails.
    Task<> syncToCloud(QString userId, QString tourId);
    Task<> processPendingSyncs(); // everything that waits, of the signed-in user
    Task<> queueToursForSync(QString userId, QStringList tourIds);

    // A moment to take before something is requested that restoreFromSync() will be given: what has changed here since
    // is newer than the answer and stays.
    using Moment = quint64;
    Moment moment() { return ++ticks; }
    bool isNewerHere(const QString &userId, const QString &tourId, Moment requestedAt) const;
    // Takes over tours as the web service sent them, headers or whole ones. With removeMissing the list holds all of
    // the user's tours, and what it lacks is removed here.
    Task<> restoreFromSync(QString userId, Json::List tours, bool removeMissing, Moment requestedAt);
    // The tour with its contents, fetched when only the header is here. The header when that fails.
    Task<TourRef> ensureTourDetailsLoaded(QString userId, QString tourId);

    // Puts other files in place of all the user's tours while nobody reads or changes them. Throws FileError, and then
    // the old tours are there.
    Task<> replaceTours(QString userId, QStringList toUpload, TourTreeSwap swap);

    Task<> idle() { return turns.idle(); } // until every change that has begun is on disk
    // The same before the program ends, tables of venues included. What the disk refuses meanwhile is not dropped, for
    // those who asked for it are leaving: it comes before the next change of its tour, and calling this again tries it
    // again. Throws while something is still refused.
    Task<> written();

Q_SIGNALS:
    void tourStored(const QString &userId, const TourRef &tour);
    void tourRemoved(const QString &userId, const QString &tourId);

private:
    struct Desk; // where all that happens to one tour meets
    using DeskRef = std::shared_ptr<Desk>;

    Task<> start();
    Task<> finishRestores();
    Task<> markAllTours();
    Task<> finishRestore(QString userId);
    Task<> ready(); // waits for the ledger, and while the tours are being replaced
    void networkChanged(const Connections &connections);
    DeskRef deskOf(const TourKey &tour);
    QString folderOf(const TourKey &tour) const;
    QString copiesOf(const TourKey &tour) const;
    bool isSignedIn(const Desk &desk) const;

    // What writes into a tour's folder waits for its turn.
    template<class F> auto inTurn(DeskRef desk, F work) -> std::invoke_result_t<F> {
        while (replacement) co_await replacement->task();
        co_return co_await turns.run(keyOf(*desk), std::move(work));
    }
    static QString keyOf(const Desk &desk);
    Task<TourRef> read(DeskRef desk);
    Task<TourRef> store(DeskRef desk, TourRef tour);
    Task<TourRef> changeSoon(DeskRef desk, Change change);
    Task<TourRef> changeInTurn(DeskRef desk, Change change);
    void forgetEnded();
    Task<TourRef> createInTurn(DeskRef desk, TourRef tour);
    Task<bool> deleteInTurn(DeskRef desk);
    Task<bool> removeInTurn(DeskRef desk);
    Task<> replaceFiles(QString userId, QStringList toUpload, TourTreeSwap swap);

    Task<> upload(DeskRef desk);
    Task<> uploadUntilInStep(DeskRef desk);
    Task<bool> bringInStep(DeskRef desk);
    Task<CloudCopy> readTheirs(DeskRef desk);
    Task<std::optional<TourUpload>> nextUpload(DeskRef desk, CloudCopy theirs,
                                               FreedOnWorker<QList<Shared<Venue>>> found);
    Task<CloudCopy> send(DeskRef desk, TourUpload upload);
    Task<JsonObject> post(DeskRef desk, TourRef tour);
    Task<> forgetSent(DeskRef desk);
    Task<> lookAgain(DeskRef desk);
    Task<> tryAgainLater();
    Task<> sendDeletion(TourKey tour);
    Task<> sendDeletionInTurn(TourKey tour);

    LocalTour localTour(const Desk &desk) const;
    Task<bool> keepInTurn(DeskRef desk, quint64 revision, LocalTour local, FreedOnWorker<JoinedTour> joined);
    Task<> makeFolder(DeskRef desk);
    bool mayRestore(const Desk &desk, Moment requestedAt) const;
    Task<> restore(DeskRef desk, CloudCopy theirs);
    Task<bool> keepHeaderInTurn(DeskRef desk, quint64 revision, JsonObject theirs);
    Task<> loadContents(DeskRef desk); // throws TourNotLoaded
    Task<> takeAsWhole(DeskRef desk);
    Task<> removeToursBut(QString userId, QSet<QString> present, Moment requestedAt);
    Task<> removeUnlessNeeded(DeskRef desk, Moment requestedAt);
    Task<> fetchFiles(DeskRef desk);
    Task<> fetchFilesInTurn(DeskRef desk);
    Task<> keepFile(DeskRef desk, QString path, QByteArray content);

    const Needs needs;
    SyncLedger ledger;
    SerialQueue turns;     // of what writes into a tour's folder
    SerialQueue exchanges; // of what the web service is told about a tour
    SerialQueue downloads;
    VenueFiles venueFiles{needs.api};
    std::optional<Task<>> started;
    std::optional<Answer<void>> replacement; // given when it is over
    Connections lastConnections;
    QHash<TourKey, DeskRef> desks;
    struct Begun {
        DeskRef desk;
        Change change;
        Task<TourRef> task;
    };
    QList<Begun> begun; // changes that may not be on disk yet
    bool isEnding = false;
    Moment ticks = 0;
    bool isToTryAgain = false;
};
