#pragma once
// What this machine last took over of a tour from the web service, and what it has sent since without hearing whether
// it arrived. Both lie outside the tour's folder, so that no backup holds them. For a worker.
#include "features/tours/domain/tour_join.h"

struct KeptCopy {
    JsonObject kept; // empty when there is none
    JsonObject sent; // likewise
    bool exists() const { return !kept.isEmpty(); }
    CommonTour common(const std::optional<CommonTour> &fresh) const {
        return fresh && sent.isEmpty() ? *fresh : CommonTour{kept, sent};
    }

    static KeptCopy read(const QString &path);
    void write(const QString &path) const; // throws FileError
    static void remove(const QString &path);
};
