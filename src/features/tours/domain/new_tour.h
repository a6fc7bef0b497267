#pragma once
#include "features/artists/domain/artist.h"
#include "features/tours/domain/tour_details.h"

// What a user tells of a tour to create it.
struct NewTour {
    QString name;
    Artist artist;
    TourDates dates;

    JsonObject fields() const; // as TourListNotifier::createTour takes them
};

// The one that has this name already, or else a new one.
Artist artistNamed(const QString &name, const QList<Shared<Artist>> &artists);

QString tourNameProblem(const QString &name, const TourRefs &tours); // empty when there is none
