#pragma once
// Tours that are here and that the web service's list lacks. They were deleted elsewhere, or are no longer shared with
// the user: they are set aside with all their files, and come back when a list names them again.
#include "features/tours/data/tour_needs.h"
#include "features/tours/data/tour_store.h"

class MissingTours : public QObject {
public:
    MissingTours(const TourNeeds &needs, TourStore &store) : needs(needs), store(store) {}
    Task<> setAside(QString userId, Json::List listed, quint64 requestedAt);

private:
    Task<bool> isThere(TourKey tour);
    Task<> setAsideInTurn(CachedTourRef cached, quint64 requestedAt);

    const TourNeeds needs;
    TourStore &store;
};
