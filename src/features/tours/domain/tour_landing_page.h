#pragma once
// The page of a tour on the public web site, and what embeds it in another one.
#include <QUrl>

inline constexpr auto publicDescriptionTitle = "Tour Public Description"; // of the note that holds its text

QUrl landingPage(const QUrl &publicSite, const QString &tourId);

// As typed; an empty one leaves it to the page.
struct LandingPageColors {
    QString background, text, artist, accent;
};
QString embedCode(const QUrl &landingPage, const LandingPageColors &colors);

// Where users tell others of it.
QUrl twitterPost(const QUrl &twitter, const QUrl &landingPage);
QUrl facebookPost(const QUrl &facebook, const QUrl &landingPage);
