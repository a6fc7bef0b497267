#include "local_service/web/web_presence.h"

#include "local_service/variety.h"
#include "local_service/web/own_sites.h"

#include <QHash>
#include <QUrl>

namespace local_service {

namespace {

using VenuesByName = QHash<QString, const ListedVenue *>;

VenuesByName venuesBy(QString WebPresence::*name) {
    VenuesByName all;
    for (const auto &venue : venueDirectory()) all.insert(presenceOf(venue).*name, &venue);
    return all;
}

} // namespace

WebPresence presenceOf(const ListedVenue &venue) {
    const Variety vary(venue.id.toUInt(), 50);
    const QString host = QUrl(venue.website).host(), socialName = host.section('.', 0, 0).remove('-');
    if (const OwnSite *own = ownSiteAt(host))
        return {.emailPlace = WebPresence::OwnSite,
                .email = own->forBands,
                .isSocial = false,
                .hasSite = true,
                .host = host,
                .socialName = socialName};
    const auto place = WebPresence::Place(vary.between(WebPresence::Home, WebPresence::Nowhere, 1));
    const bool needsSocial = place == WebPresence::Social || place == WebPresence::SocialAbout;
    return {.emailPlace = place,
            .email = venue.email.isEmpty() ? vary.of({"booking@", "Office@", "mail@"}, 2) + host : venue.email,
            .isSocial = needsSocial || vary.between(0, 2, 3) > 0,
            .hasSite = needsSocial ? vary.between(0, 1, 4) == 1 : vary.between(0, 14, 4) > 0,
            .host = host,
            .socialName = socialName};
}

QList<const ListedVenue *> venuesWithOwnSites() {
    QList<const ListedVenue *> venues;
    for (const auto &venue : venueDirectory())
        if (presenceOf(venue).emailPlace == WebPresence::OwnSite) venues << &venue;
    return venues;
}

const ListedVenue *venueOfHost(const QString &host) {
    static const VenuesByName all = venuesBy(&WebPresence::host);
    return all.value(host.startsWith("www.") ? host.mid(4) : host);
}

const ListedVenue *venueOfSocialName(const QString &name) {
    static const VenuesByName all = venuesBy(&WebPresence::socialName);
    return all.value(name);
}

} // namespace local_service
