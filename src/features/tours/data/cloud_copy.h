#pragma once
// The web service's copy of a tour, and what follows from it for the tour on this machine.
#include "core/async/freed_on_worker.h"
#include "features/tours/data/kept_copies.h"
#include "features/tours/data/tour_files.h"

struct CloudCopy {
    FreedOnWorker<JsonObject> answer; // none: there is no such tour, or an upload wasn't read back
    quint64 requestedAt = 0;          // TourRepository::Moment
    Instant readAt = {};
    FreedOnWorker<JsonObject> before = {};  // what this machine's upload replaced, when it is read back after one
    int repeats = 0;                        // of the question
    std::optional<Instant> arrivedAt = {};  // the latest upload from here, when it wasn't read back at once
    std::optional<QStringList> hidden = {}; // TourNeeds::hiddenLists, once somebody has asked
};

struct LocalTour {
    QString id;
    Shared<Tour> tour;                   // none when it isn't here
    QStringList lostLists;               // see TourFiles
    std::optional<TourLineage> included; // likewise
    KeptCopies copies;
    QString userId;                                 // who works on it here
    QString files;                                  // folder of its documents
    TourState next = {};                            // the name of its next state
    FreedOnWorker<QList<Shared<Venue>>> found = {}; // by research
    Instant now = {};
};

struct TourUpload {
    Shared<Tour> tour;
    FreedOnWorker<JsonObject> replaces; // none when there is no such tour
    TourLineage replaced, included;     // by that, and by this tour
    QString removedVenue = {};          // its key, when nothing else changed
    QStringList leftOut = {};           // lists that the web service may hide from this user
};

struct JoinedTour {
    Shared<Tour> tour;                // the one that was here when there is no news
    std::optional<TourUpload> upload; // when the web service lacks something

    TourLineage includedBefore, included; // by the tour that was here and by this one
    quint64 askedAt = 0;                  // for the web service's copy
    bool isInStep = false;                // after an upload
    bool holdsBack = false;               // what the user has changed in lists that are hidden from him by now
    bool isRefused = false;               // the upload that was read back has changed nothing
    bool isDoubtful = false;              // an old answer, or half of one: ask again
    bool isUnsure = false;                // it matters which lists are hidden: ask that
    std::optional<KeptTour> news, sent;   // to be kept
    bool isOurs = false;                  // the news are what was sent from here, in the web service's own form
    std::optional<Instant> confirmedAt;   // the last of the kept copies is there, since then

    // Before and after the tour itself is on disk. They throw FileError.
    void keepTheirs(const LocalTour &local) const;
    void keepSent(const LocalTour &local) const;
};

// For a worker: these read files, and take their time with large tours.
FreedOnWorker<JoinedTour> joinForUpload(const LocalTour &local, const CloudCopy &theirs);
FreedOnWorker<JoinedTour> joinForRestore(const LocalTour &local, const CloudCopy &theirs); // needs an answer
