#include "core/platform/installation.h"

Installation readInstallation(const std::function<QString(const char *name)> &variable) {
    const auto text = [&variable](const char *name, const char *otherwise = "") {
        const QString value = variable(name).trimmed();
        return value.isEmpty() ? QString(otherwise) : value;
    };
    const auto address = [&text](const char *name, const char *otherwise = "") {
        QString value = text(name, otherwise);
        while (value.endsWith('/')) value.chop(1);
        return QUrl(value);
    };

    Installation installation{
        .site = address("VELQUARIN_SITE"),
        .siteDomain = text("VELQUARIN_SITE_DOMAIN"),
        .publicSite = address("VELQUARIN_PUBLIC_SITE"),
        .advanceForm = text("VELQUARIN_ADVANCE_FORM"),
        .supportMailbox = text("VELQUARIN_SUPPORT_MAILBOX"),
        .keyStoreName = text("VELQUARIN_KEY_STORE_NAME", "Velquarin"),
        .agentName = text("VELQUARIN_AGENT_NAME", "Velquarin"),
        .agentContact = text("VELQUARIN_AGENT_CONTACT"),
        .geocoder = address("VELQUARIN_GEOCODER", "https://nominatim.openstreetmap.org"),
        .router = address("VELQUARIN_ROUTER", "https://router.project-osrm.org"),
        .tiles = address("VELQUARIN_TILES", "https://tile.openstreetmap.org"),
        .mapIcons = address("VELQUARIN_MAP_ICONS", "https://maps.google.com"),
        .images = {.host = text("VELQUARIN_IMAGES_HOST"),
                   .zone = text("VELQUARIN_IMAGES_ZONE"),
                   .accessKey = text("VELQUARIN_IMAGES_KEY"),
                   .publicHost = text("VELQUARIN_IMAGES_PUBLIC_HOST")},
        .oauth = {.id = text("VELQUARIN_OAUTH_CLIENT_ID"),
                  .secret = text("VELQUARIN_OAUTH_CLIENT_SECRET"),
                  .authorisation =
                      address("VELQUARIN_OAUTH_AUTHORISATION", "https://accounts.google.com/o/oauth2/v2/auth"),
                  .token = address("VELQUARIN_OAUTH_TOKEN", "https://oauth2.googleapis.com/token"),
                  .gmail = address("VELQUARIN_GMAIL", "https://gmail.googleapis.com")},
        .gmail = {.signIn = address("VELQUARIN_GMAIL_SIGN_IN", "https://accounts.google.com"),
                  .mailbox = address("VELQUARIN_GMAIL_MAILBOX", "https://mail.google.com")},
        .outlook = {.signIn = address("VELQUARIN_OUTLOOK_SIGN_IN", "https://login.live.com"),
                    .mailbox = address("VELQUARIN_OUTLOOK_MAILBOX", "https://outlook.live.com")},
        .yahoo = {.signIn = address("VELQUARIN_YAHOO_SIGN_IN", "https://login.yahoo.com"),
                  .mailbox = address("VELQUARIN_YAHOO_MAILBOX", "https://mail.yahoo.com")},
        .twitter = address("VELQUARIN_TWITTER", "https://twitter.com"),
        .facebook = address("VELQUARIN_FACEBOOK", "https://www.facebook.com"),
        .probeHost = text("VELQUARIN_PROBE_HOST", "example.com"),
        .backupAddress = text("VELQUARIN_BACKUP_ADDRESS", "9.9.9.9:53"),
        .gigSite = address("VELQUARIN_GIG_SITE", "https://www.songkick.com"),
        .gigImages = address("VELQUARIN_GIG_IMAGES", "https://images.sk-static.com"),
        .secondGigSite = address("VELQUARIN_SECOND_GIG_SITE", "https://www.bandsintown.com"),
        .webSearch = address("VELQUARIN_WEB_SEARCH", "https://www.google.com"),
        .plainWebSearch = address("VELQUARIN_PLAIN_WEB_SEARCH", "https://html.duckduckgo.com"),
        .pages = {.browserHasSandbox = text("VELQUARIN_BROWSER_SANDBOX") != "off",
                  .proxy = address("VELQUARIN_PAGE_PROXY"),
                  .pauseFactor = text("VELQUARIN_PAGE_PAUSES", "1").toDouble()},
    };

    if (installation.siteDomain.isEmpty()) {
        installation.siteDomain = installation.site.host();
        if (installation.siteDomain.startsWith("www.")) installation.siteDomain.remove(0, 4);
    }
    if (installation.publicSite.isEmpty()) installation.publicSite = installation.site;
    if (installation.advanceForm.isEmpty() && !installation.publicSite.isEmpty())
        installation.advanceForm = installation.publicSite.toString() + "/advance/?tour_id={tour}&token={token}";
    if (const qsizetype colon = installation.backupAddress.lastIndexOf(':'); colon >= 0) {
        installation.backupPort = installation.backupAddress.mid(colon + 1).toUShort();
        installation.backupAddress.truncate(colon);
    }
    return installation;
}

Installation installationFromEnvironment(Ref &) {
    return readInstallation([](const char *name) { return qEnvironmentVariable(name); });
}
