#include "features/shared/domain/web_mail_login.h"

#include "core/http/web_address.h"

namespace {

bool isBehindOutlookLogin(const QString &host, const QUrl &mailbox) {
    const QString mailHosts[]{mailbox.host(), "outlook.office.com", "outlook.office365.com"};
    return std::ranges::any_of(mailHosts, [&host](const QString &each) { return host.contains(each); });
}

bool isBehindYahooLogin(const QUrl &page, const QUrl &mailbox) {
    const QString host = page.host().toLower(), domain = mailbox.host().section('.', 1);
    if (host == domain) return !page.path().contains("login");
    return host == mailbox.host() || host == "www." + domain;
}

} // namespace

QUrl loginPage(WebMail mail, const Installation &installation) {
    if (mail == WebMail::Outlook) return webAddress(installation.outlook.signIn, "/");
    return webAddress(installation.yahoo.signIn,
                      "/" + query({{".src", "ym"}, {".done", installation.yahoo.mailbox.toString()}}));
}

bool isBehindLogin(const QUrl &page, WebMail mail, const Installation &installation) {
    return mail == WebMail::Outlook ? isBehindOutlookLogin(page.host().toLower(), installation.outlook.mailbox)
                                    : isBehindYahooLogin(page, installation.yahoo.mailbox);
}
