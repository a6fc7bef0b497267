#pragma once
// Where a venue can be found on the web, and where it tells how to reach it.
#include "local_service/venue_directory.h"

namespace local_service {

struct WebPresence {
    enum Place { Home, ContactPage, BookingPage, Social, SocialAbout, Nowhere, OwnSite };
    Place emailPlace;
    QString email; // also of those whose address the directory doesn't know; empty: a band can't write to them
    bool isSocial; // has a page there
    bool hasSite;
    QString host, socialName;
};

WebPresence presenceOf(const ListedVenue &venue);
QList<const ListedVenue *> venuesWithOwnSites(); // the others come from one mould
const ListedVenue *venueOfHost(const QString &host);
const ListedVenue *venueOfSocialName(const QString &name);

} // namespace local_service
