#include "local_service/web/own_sites.h"

#include <QFile>
#include <QHash>

namespace local_service {

namespace {

using Sites = QHash<QString, OwnSite>; // by host

Sites readSites() {
    Sites sites;
    QFile file(LOCAL_SERVICE_FOLDER "/web/own_sites.txt");
    if (!file.open(QIODevice::ReadOnly)) return sites;
    for (const QString &text : QString::fromUtf8(file.readAll()).split("\n==== ").mid(1)) {
        const QStringList pages = text.split("\n---- "), head = pages.first().section('\n', 0, 0).split(' ');
        OwnSite &site = sites[head.first()];
        if (head.last() != "nobody") site.forBands = head.last();
        for (const QString &page : pages.mid(1)) site.pages.insert(page.section('\n', 0, 0), page.section('\n', 1));
    }
    return sites;
}

} // namespace

const OwnSite *ownSiteAt(const QString &host) {
    static const Sites all = readSites();
    const auto site = all.find(host);
    return site == all.end() ? nullptr : &*site;
}

} // namespace local_service
