#include "features/tours/domain/tour_landing_page.h"

namespace {

// What users type must not end the address, nor the attribute that it stands in.
QString encoded(const QString &text) { return QString::fromLatin1(QUrl::toPercentEncoding(text)); }

QUrl withQuery(QUrl address, const QString &path, const QString &query) {
    address.setPath(address.path() + path);
    address.setQuery(query, QUrl::StrictMode);
    return address;
}

QString textOf(const QUrl &address) { return address.toString(QUrl::FullyEncoded); }

} // namespace

QUrl landingPage(const QUrl &publicSite, const QString &tourId) {
    return withQuery(publicSite, "/tour/", "tour_id=" + encoded(tourId));
}

QUrl showPage(const QUrl &publicSite, const QString &tourId, QDate date) {
    return withQuery(publicSite, "/show/", "tour_id=" + encoded(tourId) + "&show_date=" + date.toString(Qt::ISODate));
}

QString embedCode(const QUrl &landingPage, const LandingPageColors &colors) {
    QString address = textOf(landingPage) + "&embed=true";
    const std::pair<const char *, const QString &> chosen[] = {
        {"&bg=", colors.background}, {"&text=", colors.text}, {"&artist=", colors.artist}, {"&accent=", colors.accent}};
    for (const auto &[key, color] : chosen)
        if (!color.isEmpty()) address += key + encoded(QString(color).remove('#'));
    return "<iframe src=\"" + address + "\" width=\"100%\" height=\"600\" frameborder=\"0\"></iframe>";
}

QUrl twitterPost(const QUrl &twitter, const QUrl &landingPage, const QString &text) {
    return withQuery(twitter, "/intent/tweet", "url=" + encoded(textOf(landingPage)) + "&text=" + encoded(text));
}

QUrl facebookPost(const QUrl &facebook, const QUrl &landingPage) {
    return withQuery(facebook, "/sharer/sharer.php", "u=" + encoded(textOf(landingPage)));
}
