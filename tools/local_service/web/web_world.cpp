#include "local_service/web/web_world.h"

#include "local_service/variety.h"
#include "local_service/web/web_page.h"
#include "local_service/web/web_presence.h"

#include <QColor>
#include <QRegularExpression>
#include <QUrlQuery>

namespace local_service {

namespace {

bool isFrom(const QUrl &address, const QString &site) { return address.host() == QUrl(site).host(); }

Reply botCheck() {
    return webPage("<!DOCTYPE html><title>Robot Check</title><form><p>Type the characters you see: CAPTCHA</form>");
}

// A browser in the EU gets to see this before the results.
Reply cookieQuestion() {
    return webPage("<!doctype html><title>Before you continue</title>We use cookies to measure engagement."
                   "<form action=\"http://consent.search.invalid/save\"><button>Accept all</button></form>");
}

// Every picture is a disc with a letter, in a colour of its own.
Reply picture(const QUrl &address) {
    const QString name = address.path().section('/', -1);
    const Variety vary(quint32(qHash(address.toString(), 0)));
    return {
        QString(
            "<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 100 100\"><circle cx=\"50\" cy=\"50\" r=\"50\" "
            "fill=\"%1\"/><text x=\"50\" y=\"68\" font-size=\"52\" text-anchor=\"middle\" "
            "fill=\"white\" font-family=\"sans-serif\">%2</text></svg>")
            .arg(QColor::fromHsl(vary.between(0, 359, 1), 115, 107).name())
            .arg(QString(QChar('A' + vary.between(0, 25, 2))))
            .toUtf8(),
        "image/svg+xml"};
}

Reply visitSite(const SiteVisit &visit) {
    if (isFrom(visit.address, gigSiteAddress)) return visitGigSite(visit);
    if (isFrom(visit.address, secondGigSiteAddress)) return visitSecondGigSite(visit);
    if (isFrom(visit.address, webSearchAddress)) return visitWebSearch(visit);
    if (isFrom(visit.address, plainWebSearchAddress)) return visitPlainWebSearch(visit);
    if (isFrom(visit.address, socialAddress)) return visitSocialSite(visit);
    for (const QString &site : {ticketShopAddress, cookieAdviceAddress, directoryAddress})
        if (isFrom(visit.address, site)) return visitCompany(site);
    const ListedVenue *venue = venueOfHost(visit.address.host());
    return venue ? visitVenueSite(*venue, visit) : noSuchPage();
}

} // namespace

QString SiteVisit::query(const QString &key) const {
    const QString value = QUrlQuery(address).queryItemValue(key, QUrl::FullyEncoded).replace('+', ' ');
    return QUrl::fromPercentEncoding(value.toUtf8());
}

QString escaped(const QString &text) { return text.toHtmlEscaped(); }

Reply webPage(const QString &html) { return {html.toUtf8(), "text/html; charset=utf-8"}; }

Reply pageWith(const QString &title, const QString &content) {
    return webPage(
        "<!doctype html><html lang=\"en\"><head><meta name=\"viewport\" content=\"width=device-width\"><title>" +
        escaped(title) +
        "</title><style>body{font:16px/1.5 sans-serif;max-width:40em;margin:2em auto;padding:0 1em}"
        "label{display:block;margin:1em 0}input,textarea{display:block;width:100%;font:inherit;padding:.5em;"
        "box-sizing:border-box}button{font:inherit;padding:.6em 2em}</style></head><body><h1>" +
        escaped(title) + "</h1>" + content + "</body></html>");
}

Reply noSuchPage() {
    return {"<!DOCTYPE html><title>404</title><h1>Nothing here</h1>", "text/html; charset=utf-8", 404};
}

Reply visitCompany(const QString &site) {
    return webPage("<!doctype html><title>Welcome</title><a href=\"/contact\">Contact</a> info@" + QUrl(site).host());
}

Reply visitWebSite(const WebVisit &visit) {
    const SiteVisit there{QUrl(visit.address), visit.today};
    static const QRegularExpression pictures("\\.(png|jpg|gif|svg|ico)$|^/images/");
    if (pictures.match(there.path()).hasMatch()) return picture(there.address);
    const bool isSuspicious = Variety(quint32(qHash(visit.address, 0))).between(0, 24, 1) == 0;
    const bool isSearch = isFrom(there.address, webSearchAddress);
    const bool checks = isFrom(there.address, gigSiteAddress) || isSearch;
    if (visit.isBrowser && isSearch && there.query("q").size() % 3 == 0) return cookieQuestion();
    return visit.isBrowser && isSuspicious && checks ? botCheck() : visitSite(there);
}

} // namespace local_service
