#pragma once
// The sites in own_sites.txt.
#include <QMap>
#include <QString>

namespace local_service {

struct OwnSite {
    QString forBands;             // whom they should write to; empty: nobody
    QMap<QString, QString> pages; // by path
};

const OwnSite *ownSiteAt(const QString &host);

} // namespace local_service
