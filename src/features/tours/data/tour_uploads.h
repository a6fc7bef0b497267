#pragma once
// Tells the web service what was changed and deleted here. Before an upload replaces its copy of a tour, that copy is
// read and joined with the tour here, so that nobody's work is lost who changed the tour elsewhere.
#include "features/tours/data/cloud_copy.h"
#include "features/tours/data/tour_needs.h"
#include "features/tours/data/tour_store.h"
#include "features/tours/data/venue_files.h"

class TourUploads : public QObject {
public:
    TourUploads(const TourNeeds &needs, TourStore &store, VenueFiles &venueFiles);

    // Done when the web service has the tour as it is then, or when it waits for its next chance. Never fails.
    Task<> upload(TourDeskRef desk);
    Task<> sendDeletion(TourKey tour);
    Task<> processPendingSyncs(); // everything that waits, of the signed-in user

    Task<CloudCopy> readTheirs(TourDeskRef desk); // throws when it can't be read

private:
    void networkChanged(const Connections &connections);
    Task<> uploadUntilInStep(TourDeskRef desk);
    Task<bool> bringInStep(TourDeskRef desk);
    Task<std::optional<TourUpload>> nextUpload(TourDeskRef desk, CloudCopy theirs,
                                               FreedOnWorker<QList<Shared<Venue>>> found);
    Task<CloudCopy> send(TourDeskRef desk, TourUpload upload);
    Task<JsonObject> post(TourDeskRef desk, TourRef tour);
    Task<> lookAgain(TourDeskRef desk);
    Task<> tryAgainLater();
    Task<> sendDeletionInTurn(TourKey tour);
    bool isSignedIn(const TourDeskRef &desk) const { return needs.isSignedIn(desk->tour.userId); }

    const TourNeeds needs;
    TourStore &store;
    VenueFiles &venueFiles;
    SerialQueue exchanges; // of one tour
    Connections lastConnections;
    bool isToTryAgain = false;
};
