#pragma once
// Parts of TourRepository that only its own source files see.
#include "features/tours/data/tour_repository.h"
#include "features/tours/domain/tour_join.h"

// Where all that happens to one tour meets.
struct TourRepository::Desk {
    TourKey tour;
    TourRef latest; // as it is on disk; none when there is no tour
    bool isRead = false;
    quint64 revision = 0; // raised by everything that is stored
    Moment changedAt = 0; // when the tour or what the web service has of it changed last
    bool isUploading = false;
    std::optional<Task<>> upload; // the latest
    // An upload that somebody else may still overwrite who read the tour before it arrived.
    std::optional<CommonTour> fresh;
};

struct TourRepository::Upload {
    TourRef tour; // as it is sent
    quint64 revision = 0;
};
