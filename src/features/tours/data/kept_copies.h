#pragma once
// What this machine knows the web service to have had of one tour, and what it has sent there. It lies outside the
// tour's folder, so that no backup holds it. For a worker.
#include "core/values/date_time.h"
#include "features/tours/domain/tour_join.h"

class KeptCopies {
public:
    explicit KeptCopies(QString folder) : folder(std::move(folder)) {}

    struct Copy { // a file
        qint64 time = 0;
        KnownTour::Origin origin = KnownTour::Theirs;
        QString name() const;
    };
    QList<Copy> list() const; // oldest first
    // Without those that had been replaced when `moment` came: nobody builds on them any more.
    QList<KnownTour> read(const DateTime &moment) const;

    bool isFromThere() const; // the web service is known to have had the tour

    // These throw FileError.
    void add(KnownTour::Origin origin, const JsonObject &tour, const DateTime &now) const;
    void confirm(const DateTime &now) const; // what was sent last is there, or what was coming is here

    void takeBack() const; // what was sent last did not arrive
    void forgetReplaced(const DateTime &moment) const;
    void remove() const;

private:
    QString path(const Copy &copy) const { return folder + "/" + copy.name(); }
    QString folder;
};
