#pragma once
// Where all that happens to one tour meets; seen only by the source files of TourRepository.
#include "features/tours/data/cloud_copy.h"
#include "features/tours/data/tour_repository.h"

struct TourRepository::Desk {
    TourKey tour;
    TourRef latest; // as it is on disk; none when there is no tour
    QList<TourFiles::LostList> lost;
    QList<Change> refused; // by the disk, see written()
    bool isRead = false;
    quint64 revision = 0; // raised by everything that is stored of the tour
    Moment changedAt = 0; // here, or by an upload from here
    Moment heardAt = 0;   // when the web service's copy was taken over last
    Moment askedAt = 0;   // for the latest copy of those that have come

    bool isUploading = false, isAskedAgain = false;
    std::optional<Task<>> upload; // the latest
    int uploads = 0;

    bool isWhole() const { return latest && !latest->isSummary && lost.isEmpty(); }
};
