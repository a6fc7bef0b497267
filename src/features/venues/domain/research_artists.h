#pragma once
// Whose shows have led to the venues of a tour.
#include "features/tours/domain/tour.h"

struct SimilarArtist {
    QString name;
    QString slug; // empty when only the announcements of others name him: then nothing was collected for him
    bool operator==(const SimilarArtist &) const = default;
};

struct ResearchedArtists {
    qsizetype venueCount = 0, artistCount = 0;
    QList<SimilarArtist> similar; // all but the tour's own, by name
    bool operator==(const ResearchedArtists &) const = default;
};
ResearchedArtists researchedArtists(const Tour &tour, const QList<Shared<Venue>> &venues);

// What the tour's research is about, as far as it has led to venues.
struct AnalyzedSubjects {
    QStringList artists, cities; // names
    bool operator==(const AnalyzedSubjects &) const = default;
};
AnalyzedSubjects analyzedSubjects(const Tour &tour, const QList<Shared<Venue>> &venues);

// Where the gig-listing site keeps the picture of an artist; empty when the slug has no number.
QString artistPictureAddress(const QString &images, const QString &slug);
