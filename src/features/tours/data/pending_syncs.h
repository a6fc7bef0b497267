#pragma once
// What waits for the web service gets its next chance when the network comes back, some minutes after a failure that
// may pass, and with each synchronisation.
#include "features/tours/data/tour_deletions.h"

class PendingSyncs : public QObject {
public:
    PendingSyncs(const TourNeeds &needs, TourStore &store, TourUploads &uploads, TourDeletions &deletions);
    Task<> process(); // all of the signed-in user

private:
    void networkChanged(const Connections &connections);
    Task<> tryAgainLater();

    const TourNeeds needs;
    TourStore &store;
    TourUploads &uploads;
    TourDeletions &deletions;
    Connections lastConnections;
    bool isToTryAgain = false;
};
