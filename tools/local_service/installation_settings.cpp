#include "local_service/installation_settings.h"

#include "local_service/web/web_world.h"

namespace local_service {

QMap<QString, QString> installationSettings(const QString &address) {
    const QString host = address.section("//", 1), yahoo = "http://mail.localhost:" + host.section(':', 1);
    return {{"VELQUARIN_SITE", address},
            {"VELQUARIN_SUPPORT_MAILBOX", "support@velquarin.example"},
            {"VELQUARIN_KEY_STORE_NAME", "Velquarin sample data"}, // else it signs the user out of his real account
            {"VELQUARIN_AGENT_NAME", "Velquarin"},
            {"VELQUARIN_AGENT_CONTACT", "developers@velquarin.example"},
            {"VELQUARIN_GEOCODER", address + "/geocoder"},
            {"VELQUARIN_ROUTER", address + "/router"},
            {"VELQUARIN_TILES", address + "/tiles"},
            {"VELQUARIN_IMAGES_HOST", address},
            {"VELQUARIN_IMAGES_ZONE", "images"},
            {"VELQUARIN_IMAGES_KEY", imageAccessKey},
            {"VELQUARIN_IMAGES_PUBLIC_HOST", address},
            {"VELQUARIN_OAUTH_CLIENT_ID", mailClientId},
            {"VELQUARIN_OAUTH_CLIENT_SECRET", mailClientSecret},
            {"VELQUARIN_OAUTH_AUTHORISATION", address + "/o/oauth2/v2/auth"},
            {"VELQUARIN_OAUTH_TOKEN", address + "/token"},
            {"VELQUARIN_GMAIL", address},
            // Drafts to venues that don't exist stay away from the user's real mailboxes.
            {"VELQUARIN_GMAIL_MAILBOX", address},
            {"VELQUARIN_OUTLOOK_SIGN_IN", address},
            {"VELQUARIN_OUTLOOK_MAILBOX", address},
            {"VELQUARIN_YAHOO_SIGN_IN", yahoo},
            {"VELQUARIN_YAHOO_MAILBOX", yahoo},
            {"VELQUARIN_GIG_SITE", gigSiteAddress},
            {"VELQUARIN_GIG_IMAGES", gigSiteAddress},
            {"VELQUARIN_SECOND_GIG_SITE", secondGigSiteAddress},
            {"VELQUARIN_WEB_SEARCH", webSearchAddress},
            {"VELQUARIN_PLAIN_WEB_SEARCH", plainWebSearchAddress},
            {"VELQUARIN_PAGE_PROXY", address},
            {"VELQUARIN_PAGE_PAUSES", "0.05"},           // these sites need no rest
            {"VELQUARIN_PROBE_HOST", "nowhere.invalid"}, // so that the application is offline when this service stops
            {"VELQUARIN_BACKUP_ADDRESS", host}};
}

} // namespace local_service
