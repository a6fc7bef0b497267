#pragma once
// Takes over tours as the web service has them: headers of all, whole ones, and the files of their documents.
#include "features/tours/data/document_files.h"
#include "features/tours/data/missing_tours.h"
#include "features/tours/data/tour_uploads.h"

class TourRestores : public QObject {
    Q_OBJECT
public:
    TourRestores(const TourNeeds &needs, TourStore &store, VenueFiles &venueFiles, TourUploads &uploads);

    // See TourRepository.
    Task<> restoreFromSync(QString userId, Json::List tours, bool removeMissing, quint64 requestedAt);
    Task<> refreshTour(QString userId, QString tourId);
    Task<TourRef> ensureTourDetailsLoaded(QString userId, QString tourId);
    Task<> restore(CachedTourRef cached, CloudCopy theirs); // needs an answer
    Task<> loadContents(CachedTourRef cached);              // while only the header is here; throws TourNotLoaded
    bool isOutdated(const QString &userId) const;       // the disk has refused news of a tour

Q_SIGNALS:
    void refused(const QString &userId, const QString &message); // that tells the user why he sees an earlier state
    void deletionUndone(const QString &userId, const QString &message); // by others, who went on with the tour

private:
    void noteFailure(const TourKey &tour, const std::runtime_error &error);
    Task<> restoreLater(CachedTourRef cached, CloudCopy theirs);
    bool mayRestore(const CachedTour &cached, quint64 requestedAt) const;
    Task<> restoreDeleted(CachedTourRef cached, quint64 requestedAt);
    Task<bool> restoreHeader(CachedTourRef cached, JsonObject theirs, quint64 requestedAt);
    Task<bool> keepHeaderInTurn(CachedTourRef cached, quint64 revision, JsonObject theirs);
    Task<> takeAsWhole(CachedTourRef cached);

    const TourNeeds needs;
    TourStore &store;
    VenueFiles &venueFiles;
    TourUploads &uploads;
    MissingTours missing;
    DocumentFiles documentFiles{needs, store};
    QSet<TourKey> outdated; // tours whose news the disk has refused
};
