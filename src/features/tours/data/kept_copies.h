#pragma once
// What this machine knows the web service to have had of one tour, and what it has sent there. It lies outside the
// tour's folder, so that no backup holds it. For a worker.
#include "core/values/instant.h"
#include "features/tours/domain/tour_join.h"
#include "features/tours/domain/tour_lineage.h"

// Somebody else can still overwrite an upload without having seen it who read the tour before it arrived. Hardly anybody
// does so later than this.
inline constexpr std::chrono::seconds untilSettled(10);

struct KeptTour {
    TourState state;
    JsonObject tour;
    TourLineage included; // by the tour here, once it had taken this in
};

class KeptCopies {
public:
    explicit KeptCopies(QString folder) : folder(std::move(folder)) {}

    struct Copy { // a file, whose name says enough to choose among them
        qint64 time = 0;
        KnownTour::Origin origin = KnownTour::Theirs;
        TourState state;
        bool isSettled = false; // whoever changes the tour since knows it
        QString name() const;
        bool operator==(const Copy &) const = default;
    };
    QList<Copy> list() const;              // oldest first
    KeptTour read(const Copy &copy) const; // without a tour when it can't be read

    bool isFromThere() const; // the web service is known to have had the tour

    // These throw FileError.
    void add(KnownTour::Origin origin, const KeptTour &tour, Instant now) const;
    // What was sent last is there under this name, or what was coming is here: as theirs, or in the form that the web
    // service gave to what was sent.
    void confirm(const TourState &state, bool isOurs, Instant now) const;
    void settle(Instant now) const; // the web service has all of the tour here

    // A tour whose files somebody brought from elsewhere, as it was before its first change here. Kept until the web
    // service's copy is known; throws FileError.
    void keepBrought(const JsonObject &tour) const;
    JsonObject brought() const; // empty when there is none

    void takeBack() const; // what was sent last did not arrive
    void remove() const;

private:
    void rename(const Copy &from, const Copy &to) const;
    QString path(const Copy &copy) const { return folder + "/" + copy.name(); }
    QString broughtPath() const { return folder + "/brought.json"; }
    QString folder;
};
