#pragma once
// What the sites are made of.
#include "local_service/venue_directory.h"
#include "local_service/web/web_world.h"

#include <QUrl>

namespace local_service {

struct SiteVisit { // a visit as its site sees it
    QUrl address;
    QDate today;

    QString path() const { return address.path(); }
    QString query(const QString &key) const; // decoded, "+" is a blank
};

// One source file each.
Reply visitGigSite(const SiteVisit &visit);
Reply visitSecondGigSite(const SiteVisit &visit);
Reply visitWebSearch(const SiteVisit &visit);
Reply visitPlainWebSearch(const SiteVisit &visit);
Reply visitSocialSite(const SiteVisit &visit);
Reply visitVenueSite(const ListedVenue &venue, const SiteVisit &visit);

// Others that a search or a venue's site leads to. Whoever writes to their addresses doesn't reach the venue.
inline const QString ticketShopAddress = "http://tickets.invalid";
inline const QString cookieAdviceAddress = "http://aboutcookies.invalid";
inline const QString directoryAddress = "http://sample.tripadvisor.com"; // readers know it by its name
Reply visitCompany(const QString &site);

QString escaped(const QString &text);
Reply webPage(const QString &html);
Reply pageWith(const QString &title, const QString &content); // with a look of its own
Reply noSuchPage();

} // namespace local_service
