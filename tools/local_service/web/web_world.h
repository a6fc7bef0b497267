#pragma once
// Public web sites as research finds them, for the venues of the directory: two gig sites, two web searches, venues' own
// sites and a social network. Their pages are as untidy as real ones: several layouts, missing fields, old encodings,
// now and then a bot check in place of a page. The same address always gives the same page, but for the dates.
//
//     const Reply page = visitWebSite({.address = gigSiteAddress + "/venues/10000012"});
#include "local_service/message.h"

#include <QDate>

namespace local_service {

// The ending is reserved, and unlike ".example" no reader takes it for a placeholder.
inline const QString gigSiteAddress = "http://gigs.invalid";
inline const QString secondGigSiteAddress = "http://shows.invalid";
inline const QString webSearchAddress = "http://search.invalid";
inline const QString plainWebSearchAddress = "http://plainsearch.invalid";
// Readers know the social network by its name. Nobody answers at these two but the sample world.
inline const QString socialAddress = "http://sample.facebook.com";
inline const QString socialImagesAddress = "http://scontent.sample.fbcdn.net";

struct WebVisit {
    QString address;        // complete
    bool isBrowser = false; // a bot check meets browsers only
    QDate today = QDate::currentDate();
};

Reply visitWebSite(const WebVisit &visit); // 404 where nothing is

} // namespace local_service
