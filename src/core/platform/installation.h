#pragma once
// Everything that differs from one installation to another. Read from the environment; an absent one is empty.
#include "core/state/scope.h"

#include <QUrl>

struct Installation {
    // The Velquarin web service and the public web site with tour pages, documentation and advance form.
    QUrl site;           // VELQUARIN_SITE, without a slash at its end; it has no default
    QString siteDomain;  // VELQUARIN_SITE_DOMAIN, else the host of the site without "www."
    QUrl publicSite;     // VELQUARIN_PUBLIC_SITE, else the site
    QString advanceForm; // VELQUARIN_ADVANCE_FORM, for a show's venue, with {tour} and {token}; else on the public site
    QString supportMailbox; // VELQUARIN_SUPPORT_MAILBOX

    QString keyStoreName =
        "Velquarin"; // VELQUARIN_KEY_STORE_NAME, under which the desktop's key store has the user's tokens

    // How requests to public services introduce themselves: Velquarin/2.0 (contact@example.org)
    QString agentName;    // VELQUARIN_AGENT_NAME
    QString agentContact; // VELQUARIN_AGENT_CONTACT

    QUrl geocoder; // VELQUARIN_GEOCODER, answers /search
    QUrl router;   // VELQUARIN_ROUTER, answers /route/v1/driving/...
    QUrl tiles;    // VELQUARIN_TILES, answers /{z}/{x}/{y}.png
    QUrl mapIcons; // VELQUARIN_MAP_ICONS, has /mapfiles/kml/paddle/...

    // The storage zone of artist images.
    struct ImageStorage {
        QString host;       // VELQUARIN_IMAGES_HOST
        QString zone;       // VELQUARIN_IMAGES_ZONE
        QString accessKey;  // VELQUARIN_IMAGES_KEY
        QString publicHost; // VELQUARIN_IMAGES_PUBLIC_HOST
        bool operator==(const ImageStorage &) const = default;
    } images;

    // The OAuth client with which users sign in to Gmail.
    struct OAuthClient {
        QString id;         // VELQUARIN_OAUTH_CLIENT_ID
        QString secret;     // VELQUARIN_OAUTH_CLIENT_SECRET
        QUrl authorisation; // VELQUARIN_OAUTH_AUTHORISATION
        QUrl token;         // VELQUARIN_OAUTH_TOKEN
        QUrl gmail;         // VELQUARIN_GMAIL, root of its REST interface
        bool operator==(const OAuthClient &) const = default;
    } oauth;

    // Web mail: where users sign in, and the mailbox behind it.
    struct WebMail {
        QUrl signIn;
        QUrl mailbox;
        bool operator==(const WebMail &) const = default;
    };
    WebMail gmail;   // VELQUARIN_GMAIL_SIGN_IN, VELQUARIN_GMAIL_MAILBOX
    WebMail outlook; // VELQUARIN_OUTLOOK_SIGN_IN, VELQUARIN_OUTLOOK_MAILBOX
    WebMail yahoo;   // VELQUARIN_YAHOO_SIGN_IN, VELQUARIN_YAHOO_MAILBOX

    // Share pages of two social networks.
    QUrl twitter;  // VELQUARIN_TWITTER
    QUrl facebook; // VELQUARIN_FACEBOOK

    // What the connectivity check tries: a name to look up, then an address that listens.
    QString probeHost;       // VELQUARIN_PROBE_HOST
    QString backupAddress;   // VELQUARIN_BACKUP_ADDRESS, a literal IPv4 address such as 9.9.9.9:53
    quint16 backupPort = 53; // behind the colon

    // Public pages that the venue research reads.
    QUrl gigSite;        // VELQUARIN_GIG_SITE
    QUrl gigImages;      // VELQUARIN_GIG_IMAGES, artists' pictures of that site
    QUrl secondGigSite;  // VELQUARIN_SECOND_GIG_SITE
    QUrl webSearch;      // VELQUARIN_WEB_SEARCH, answers /search?q=
    QUrl plainWebSearch; // VELQUARIN_PLAIN_WEB_SEARCH, answers /html/?q=

    // How they are read.
    struct PageReading {
        bool browserHasSandbox = true; // VELQUARIN_BROWSER_SANDBOX=off, for browsers that can't start with one
        QUrl proxy;                    // VELQUARIN_PAGE_PROXY, plays all hosts: http://127.0.0.1:18650
        double pauseFactor = 1;        // VELQUARIN_PAGE_PAUSES, 0.1 for sites that need no rest between requests
        bool operator==(const PageReading &) const = default;
    } pages;

    bool operator==(const Installation &) const = default;
};

// Reads each setting from the given variables; a blank one counts as absent.
Installation readInstallation(const std::function<QString(const char *name)> &variable);
Installation installationFromEnvironment(Ref &ref);
inline constexpr Derived<Installation> installationProvider{&installationFromEnvironment};
