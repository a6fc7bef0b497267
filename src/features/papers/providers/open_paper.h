#pragma once
#include "features/papers/domain/tour_papers.h"
#include "features/tours/providers/tour_notifier.h"

template<class Paper> struct OpenPaper { // with its tour, as both are now
    Shared<Tour> tour;
    Shared<Paper> paper; // none when it is gone
    explicit operator bool() const { return paper != nullptr; }
};

// openPaper(scope, &Tour::invoices, tourId, key)
template<class Paper>
OpenPaper<Paper> openPaper(Scope &scope, Records<Paper> Tour::*papers, const QString &tourId, const PaperKey &key) {
    const auto tour = scope.read(tourProvider(tourId)).value();
    return {tour, tour ? paperIn((*tour).*papers, key) : nullptr};
}
