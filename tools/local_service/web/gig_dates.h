#pragma once
// Who plays where and when.
#include "local_service/venue_directory.h"

#include <QDate>

namespace local_service {

struct Gig {
    QDate date;
    QString artist;
    const ListedVenue *venue = nullptr;
};

QList<Gig> gigsAt(const ListedVenue &venue, QDate today); // of the next half year, the soonest first
QList<Gig> historyOf(const QString &artist, QDate today); // the latest first

} // namespace local_service
