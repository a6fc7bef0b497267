#pragma once
// Passes deletions of tours on to the web service. Its copy is read first: a tour with work that this machine never knew
// stays there, and comes back here.
#include "features/tours/data/tour_restores.h"

class TourDeletions : public QObject {
    Q_OBJECT
public:
    TourDeletions(const TourNeeds &needs, TourStore &store, TourUploads &uploads, TourRestores &restores)
        : needs(needs), store(store), uploads(uploads), restores(restores) {}

    enum class Asked { Now, Earlier };      // by the user
    Task<> send(TourKey tour, Asked asked); // what can't be sent now waits for its next chance

Q_SIGNALS:
    void failedForNow();
    void arrived(const QString &userId, const QString &tourId);
    void undone(const QString &userId, const QString &message); // that tells the user why the tour is back

private:
    Task<> sendInTurn(TourKey tour, Asked asked);
    Task<> finish(CachedTourRef cached, TourDeletion deletion, Asked asked);
    Task<QString> deleteThere(TourDeletion deletion, CloudCopy theirs, Asked asked);
    Task<bool> isKnownHere(TourKey tour, CloudCopy theirs, Asked asked);

    const TourNeeds needs;
    TourStore &store;
    TourUploads &uploads;
    TourRestores &restores;
    QSet<TourKey> toldOf; // tours that came back because of others' work
};
