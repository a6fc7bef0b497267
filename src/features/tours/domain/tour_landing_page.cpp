#include "features/tours/domain/tour_landing_page.h"

#include "core/http/web_address.h"

namespace {

QString textOf(const QUrl &address) { return address.toString(QUrl::FullyEncoded); }

} // namespace

QUrl landingPage(const QUrl &publicSite, const QString &tourId) {
    return webAddress(publicSite, "/tour/" + query({{"tour_id", tourId}}));
}

QUrl showPage(const QUrl &publicSite, const QString &tourId, QDate date) {
    return webAddress(publicSite, "/show/" + query({{"tour_id", tourId}, {"show_date", date.toString(Qt::ISODate)}}));
}

QString embedCode(const QUrl &landingPage, const LandingPageColors &colors) {
    QString address = textOf(landingPage) + "&embed=true";
    const std::pair<const char *, const QString &> chosen[] = {
        {"&bg=", colors.background}, {"&text=", colors.text}, {"&artist=", colors.artist}, {"&accent=", colors.accent}};
    for (const auto &[key, color] : chosen)
        if (!color.isEmpty()) address += key + segment(QString(color).remove('#')); // which can't end the attribute
    return "<iframe src=\"" + address + "\" width=\"100%\" height=\"600\" frameborder=\"0\"></iframe>";
}

QUrl twitterPost(const QUrl &twitter, const QUrl &landingPage, const QString &text) {
    return webAddress(twitter, "/intent/tweet" + query({{"url", textOf(landingPage)}, {"text", text}}));
}

QUrl facebookPost(const QUrl &facebook, const QUrl &landingPage) {
    return webAddress(facebook, "/sharer/sharer.php" + query({{"u", textOf(landingPage)}}));
}
