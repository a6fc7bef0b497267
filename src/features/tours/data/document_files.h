#pragma once
// Fetches the files of a tour's documents from where the web service keeps them. What is no such file, the page of a
// login for one, is not taken, and is asked for again the next time.
#include "features/tours/data/tour_needs.h"
#include "features/tours/data/tour_store.h"

class DocumentFiles : public QObject {
public:
    DocumentFiles(const TourNeeds &needs, TourStore &store) : needs(needs), store(store) {}
    Task<> fetch(CachedTourRef cached); // those that are not here yet

private:
    Task<> fetchMissing(CachedTourRef cached);
    Task<> fetchFile(CachedTourRef cached, QUrl address, QString path);
    Task<> keep(CachedTourRef cached, QString path, QByteArray content);

    const TourNeeds needs;
    TourStore &store;
    SerialQueue downloads; // by tour
};

// Whether the content can be what the name says: no web page is a "rider.pdf".
bool isOfTypeInName(const QString &name, const QByteArray &content);
