#pragma once
// Brings the web service's copies of tours in step with those here. Before an upload replaces a copy, that is read and
// joined with the tour here, so that nobody's work is lost who changed the tour elsewhere.
//
// Large tours often go over a phone's line. So what is typed goes up after a pause, with one reading before it and one
// some seconds after it; until that one the tour stays marked.
#include "features/tours/data/cloud_copy.h"
#include "features/tours/data/tour_needs.h"
#include "features/tours/data/tour_store.h"
#include "features/tours/data/venue_files.h"
#include "features/tours/domain/written_words.h"

struct FileError;

QString reasonOf(const FileError &error); // for the user

class TourUploads : public QObject {
    Q_OBJECT
public:
    TourUploads(const TourNeeds &needs, TourStore &store, VenueFiles &venueFiles)
        : needs(needs), store(store), venueFiles(venueFiles) {}

    // Done when the web service has the tour as it is then, or when it waits for its next chance. Never fails.
    Task<> upload(TourDeskRef desk);
    Task<> uploadSoon(TourDeskRef desk);          // when the user pauses, else after a minute
    Task<> uploadWaiting();                       // what would go soon goes now; done when it has been sent
    Task<CloudCopy> readTheirs(TourDeskRef desk); // throws when it can't be read
    Task<CloudCopy> askAgain(TourDeskRef desk, CloudCopy theirs); // some seconds later; likewise
    Task<> tidyUp();                                              // the memory, soon after such work
    SerialQueue exchanges;                                        // of what the web service is told about a tour

Q_SIGNALS:
    void failedForNow();                                         // for a reason that may pass
    void refused(const QString &userId, const QString &message); // that tells the user why nobody sees his changes
    void deletedByOwner(const QString &userId, const DeletedTour &tour);

private:
    Task<> begin(TourDeskRef desk);
    Task<> uploadUntilInStep(TourDeskRef desk);
    Task<bool> bringInStep(TourDeskRef desk);
    Task<std::optional<TourUpload>> nextUpload(TourDeskRef desk, CloudCopy theirs,
                                               FreedOnWorker<QList<Shared<Venue>>> found);
    Task<CloudCopy> send(TourDeskRef desk, TourUpload upload);
    Task<JsonObject> post(TourDeskRef desk, TourUpload upload);
    Task<> lookAgain(TourDeskRef desk);
    void tellOfRefusal(const TourDesk &desk, const QString &reason);
    Task<> takeRefusal(TourDeskRef desk, bool isGone);
    Task<TourRef> setAsideInTurn(TourDeskRef desk);
    Task<> lookForMissing(TourDeskRef desk);
    bool isSignedIn(const TourDeskRef &desk) const { return needs.isSignedIn(desk->tour.userId); }

    const TourNeeds needs;
    TourStore &store;
    VenueFiles &venueFiles;
    struct Sending {                   // of what was changed in one tour
        bool isWaiting = false;        // for a pause in the user's work
        int waits = 0;                 // how often it has
        int tooEarly = 0;              // uploads in a row after which he went on
        std::optional<Instant> sentAt; // the latest of them
        bool isUploading = false, isAskedAgain = false;
        bool isAwaited = false;       // somebody wants to know whether it has arrived
        std::optional<Task<>> upload; // the latest
        int uploads = 0;
        quint64 uploadedAt = 0;             // TourStore::moment() of the latest
        std::optional<Instant> arrivedAt;   // likewise, when it wasn't read back at once
        FreedOnWorker<JsonObject> replaced; // by it, until the tour is read again
        bool isRefusalTold = false;         // since it last arrived
        bool isDeletionTold = false;        // the tour's, by its owner
    };
    Sending &sendingOf(const TourKey &tour);

    QHash<TourKey, std::shared_ptr<Sending>> sendings;
    bool isToTidyUp = false;
};
