#pragma once
// The pages of a tour and of its shows on the public web site, and what embeds them in another one.
#include <QDate>
#include <QUrl>

inline constexpr auto publicDescriptionTitle = "Tour Public Description"; // of the note that holds its text

QUrl landingPage(const QUrl &publicSite, const QString &tourId);
QUrl showPage(const QUrl &publicSite, const QString &tourId, QDate date);

// As typed; an empty one leaves it to the page.
struct LandingPageColors {
    QString background, text, artist, accent;
};
QString embedCode(const QUrl &landingPage, const LandingPageColors &colors);

// Where users tell others of it.
QUrl twitterPost(const QUrl &twitter, const QUrl &landingPage, const QString &text);
QUrl facebookPost(const QUrl &facebook, const QUrl &landingPage);
