#include "features/shared/domain/web_mail_login.h"

#include <gtest/gtest.h>

namespace {

TEST(WebMailLoginTest, KnowsThePagesBehindIt) {
    const Installation installation = readInstallation([](const char *) { return QString(); });
    const struct {
        WebMail mail;
        const char *page;
        bool isBehind;
    } cases[] = {{WebMail::Outlook, "https://login.live.com/", false},
                 {WebMail::Outlook, "https://outlook.live.com/mail/0/", true},
                 {WebMail::Outlook, "https://OUTLOOK.office365.com/mail/", true},
                 {WebMail::Yahoo, "https://login.yahoo.com/?.done=https%3A%2F%2Fmail.yahoo.com", false},
                 {WebMail::Yahoo, "https://yahoo.com/login/x", false},
                 {WebMail::Yahoo, "https://yahoo.com/", true},
                 {WebMail::Yahoo, "https://www.yahoo.com/", true},
                 {WebMail::Yahoo, "https://mail.yahoo.com/d/", true},
                 {WebMail::Yahoo, "https://help.yahoo.com/", false}};
    for (const auto &[mail, page, isBehind] : cases)
        EXPECT_EQ(isBehindLogin(QUrl(page), mail, installation), isBehind) << page;
}

} // namespace
