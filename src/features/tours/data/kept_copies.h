#pragma once
// What this machine knows the web service to have had of one tour, and what it has sent there. It lies outside the
// tour's folder: no backup holds it but for what addToBackup() puts there. For a worker.
#include "core/values/instant.h"
#include "features/tours/domain/tour_join.h"
#include "features/tours/domain/tour_lineage.h"

// Somebody else can still overwrite an upload without having seen it who read the tour before it arrived. Hardly anybody
// does so later than this.
inline constexpr std::chrono::seconds untilKnownToAll(10);

struct KeptTour {
    TourState state;
    JsonObject tour;
    TourLineage included; // by it
};

class KeptCopies {
public:
    explicit KeptCopies(QString folder, QString pathInBackup = {})
        : folder(std::move(folder)), pathInBackup(std::move(pathInBackup)) {}

    struct Copy { // a file, whose name says enough to choose among them
        qint64 time = 0;
        Origin origin = KnownTour::Theirs;
        TourState state;
        bool isKnownToAll = false; // whoever changes the tour since has seen it; for copies that don't say that
        bool isFromThere() const { return origin != KnownTour::Sent; } // the web service is known to have had it
        QString name() const;
        bool operator==(const Copy &) const = default;
    };
    QList<Copy> list() const; // oldest first
    // Without a tour when it can't be read. See parseJson() for `like`.
    KeptTour read(const Copy &copy, const JsonObject &like = {}) const;

    bool wasThere() const;        // the web service is known to have had the tour
    KeptTour latestThere() const; // likewise; without a tour when there is none

    // These throw FileError.
    void add(Origin origin, const KeptTour &tour, Instant now) const;
    void confirm(Instant arrivedAt) const;  // what was sent last is there
    void markKnownToAll(Instant now) const; // the web service has all of the tour here

    // The tour here as it was before its changes, when somebody has brought its files from another computer or put older
    // ones in their place. Kept until it has been joined with the web service's copy.
    bool lacksOriginal(const std::optional<TourLineage> &included, bool isPending) const;
    void keepOriginal(const JsonObject &tour, const std::optional<TourLineage> &included) const; // throws FileError
    // Without a tour when there is none.
    KeptTour original(const JsonObject &like = {}) const { return readFile(originalPath(), like); }
    void forgetOriginal() const { QFile::remove(originalPath()); }

    // The latest copy that was there, on which a guest made the unsent changes that his backup holds.
    void addToBackup() const; // throws FileError
    KeptTour ofBackup(const JsonObject &like) const { return readFile(pathInBackup, like); }

    void forgetSent() const; // what was sent last did not arrive
    void remove() const;

private:
    void rename(const Copy &from, const Copy &to) const;
    QString path(const Copy &copy) const { return folder + "/" + copy.name(); }
    KeptTour readFile(const QString &path, const JsonObject &like) const;
    QString originalPath() const { return folder + "/brought.json"; }
    QString folder, pathInBackup;
};

// Whether a tour that includes these uploads includes the copy at this place, in the form that it has there.
bool isPartOf(const TourLineage &tour, const QList<KeptCopies::Copy> &copies, qsizetype place);
