#pragma once
// A tour on this machine beside the copies that were kept of it. For a worker.
#include "features/tours/data/cloud_copy.h"

struct TourHere {
    using Copy = KeptCopies::Copy;

    TourHere() = default; // none, or only its header
    explicit TourHere(const LocalTour &local);
    void catchUp(const LocalTour &local); // with the newest kept copy

    JsonObject stored, mine; // as it is on disk, and with all that this machine knows to belong to it
    TourLineage included;    // by mine
    KeptTour original;       // see KeptCopies

    QList<Copy> kept;         // oldest first; those that can't be read, or don't count, are left out
    KeptTour newest;          // of them
    std::optional<Copy> last; // of all that lie there

    KeptTour read(const Copy &copy) const { return copy == kept.last() ? newest : copies.read(copy, stored); }
    QList<TourState> states() const;       // of the kept ones
    bool isFirst() const { return !last; } // no copy of the web service is known
    const Copy *newestFromThere() const;   // that the web service is known to have had
    const TourState *underWay() const;     // sent last, when nobody knows whether it arrived

protected:
    KeptCopies copies{QString()};

private:
    void readNewest();
};
