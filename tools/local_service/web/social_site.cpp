// A social network: a venue's page and its about page.
#include "local_service/variety.h"
#include "local_service/web/web_page.h"
#include "local_service/web/web_presence.h"

namespace local_service {

namespace {

QString span(const QString &text) { return "<div><span dir=\"auto\">" + escaped(text) + "</span></div>\n"; }

QString outward(const QString &address) {
    return "http://l.facebook.com/l.php?u=" + QString::fromLatin1(QUrl::toPercentEncoding(address)) + "&h=AT0";
}

// The picture of the page, that of a post, and a cover.
QString pictures(const ListedVenue &venue) {
    const QString post = socialImagesAddress + "/v/t39.30808-6/" + venue.id + "_n.jpg";
    return QString("<script type=\"application/json\">{\"profile_picture\": {\"uri\":\"%1\"}}</script>"
                   "<img src=\"%2\"><img src=\"%2?cover\" alt=\"Cover photo\">")
        .arg(QString(socialImagesAddress + "/v/t39.30808-1/" + venue.id + "_n.jpg").replace("/", "\\/"), post);
}

QString contact(const ListedVenue &venue, const WebPresence &presence, bool isAbout) {
    const bool hasEmail = presence.emailPlace == (isAbout ? WebPresence::SocialAbout : WebPresence::Social);
    if (!hasEmail) return {};
    if (isAbout || venue.id.toInt() % 2) return span(presence.email);
    return QString("<a href=\"mailto:%1?subject=Hello%20there\">Write to us</a>").arg(presence.email);
}

// Venues name the bands of their nights.
QString tonight(const ListedVenue &venue) {
    const QString &band = venue.artists.first();
    return QString("Tonight: <a href=\"%1/%2\">%3</a>").arg(socialAddress, slugOf(band), escaped(band));
}

Reply bandPage(const QString &name) {
    return webPage("<div role=\"main\"><a href=\"mailto:booking@" + name + ".invalid\">Book us</a></div>");
}

bool isBand(const QString &name) {
    return std::ranges::any_of(knownActs(), [&name](const QString &act) { return slugOf(act) == name; });
}

} // namespace

Reply visitSocialSite(const SiteVisit &visit) {
    const QString name = visit.path().section('/', 1, 1);
    if (isBand(name)) return bandPage(name);
    const ListedVenue *venue = venueOfSocialName(name);
    if (!venue || !presenceOf(*venue).isSocial) return noSuchPage();
    const WebPresence presence = presenceOf(*venue);
    const Variety vary(venue->id.toUInt(), 70);
    const bool isAbout = visit.query("sk") == "about";
    QString body =
        "<h1>" + escaped(venue->name) + "</h1>" + span("1.2K followers") + span("Call " + venue->phone.section(' ', 1));
    if (vary.between(0, 1, 1)) body += span(venue->phone);
    body += tonight(*venue);
    body += contact(*venue, presence, isAbout);
    if (presence.hasSite && vary.between(0, 3, 2))
        body += QString("<div role=\"listitem\"><a role=\"link\" rel=\"nofollow noreferrer\" "
                        "href=\"%1?utm_source=page#top\">%2</a></div>")
                    .arg(venue->website, presence.host);
    body += QString("<a href=\"%1\">Also here</a>").arg(outward("https://www.instagram.com/" + presence.socialName));
    return webPage("<!DOCTYPE html><html><head><title>" + escaped(venue->name) +
                   "</title></head><body><div role=\"main\">" + body + pictures(*venue) + "</div></body></html>");
}

} // namespace local_service
