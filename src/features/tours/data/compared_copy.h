#pragma once
// The web service's copy of a tour beside all that this machine knows of earlier ones: what was it built on? For a worker.
#include "features/tours/data/cloud_copy.h"

struct ComparedCopy {
    explicit ComparedCopy(const LocalTour &local) { readKept(local); } // while there is none
    ComparedCopy(const LocalTour &local, const CloudCopy &cloud);

    JsonObject stored;       // the tour here; empty when there is none, or only its header
    JsonObject mine, theirs; // the same with all that the newest kept copy has
    TourLineage lineage;     // of theirs, which comes first
    TourLineage included;    // by mine
    KeptTour newest;         // of the kept ones
    KeptTour original;       // see KeptCopies
    QList<KnownTour> common; // that theirs may have been built on; none when nobody knows

    const TourState &state() const { return lineage.states.first(); }
    bool isFirst() const { return !last; } // no other copy is known
    bool isLast() const;                   // of the kept ones
    bool isOlder() const;                  // an upload that has not arrived leaves the copy as it was
    bool isRepeated() const;               // of an earlier one, which others have followed
    // Of the kept ones, when it was sent and nobody knows whether it arrived.
    const TourState *underWay() const { return last && last->origin == KnownTour::Sent ? &last->state : nullptr; }

private:
    using Copy = KeptCopies::Copy;
    void readKept(const LocalTour &local);
    bool isNotTakenOver(const LocalTour &local) const;
    void catchUp(const LocalTour &local);
    const Copy *lastHeard() const;
    bool isPutBack() const;
    bool isIncluded() const { return isAsUploaded && included.includesUpload(state()); }
    qsizetype firstPossible(const LocalTour &local, const QList<TourState> &states) const;
    bool hasCandidatesOf(const QList<Copy> &copies, const LocalTour &local) const;
    qsizetype latestReflected(const LocalTour &local, qsizetype possible) const;
    QList<Copy> commonCopies(const LocalTour &local) const;
    QList<KnownTour> readCommon(const LocalTour &local);

    QList<Copy> kept; // oldest first
    std::optional<Copy> last;
    bool isAsUploaded = false; // nobody has changed it since under the same name
};
