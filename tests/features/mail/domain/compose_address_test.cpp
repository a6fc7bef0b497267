#include "features/mail/domain/compose_address.h"

#include <gtest/gtest.h>

namespace {

TEST(ComposeAddressTest, FillsInADraftWhereverItOpens) {
    const Installation installation = readInstallation([](const char *) { return QString(); });
    const EmailDraft draft{"jo+x&cc=y@band.example", "Friday & more", "<p>Hi Jo,<br/>1 + 1 = 2?</p>"};
    const QString to = "jo%2Bx%26cc%3Dy%40band.example", subject = "Friday%20%26%20more",
                  body = "Hi%20Jo%2C%0A1%20%2B%201%20%3D%202%3F";
    const std::pair<QString, QString> cases[]{
        {"Gmail", "https://mail.google.com/mail/?view=cm&fs=1&to=" + to + "&su=" + subject + "&body=" + body},
        {"Outlook",
         "https://outlook.live.com/mail/0/deeplink/compose?to=" + to + "&subject=" + subject + "&body=" + body},
        {"Yahoo", "https://compose.mail.yahoo.com/?to=" + to + "&subject=" + subject + "&body=" + body},
        {"Default App", "mailto:jo%2Bx%26cc%3Dy@band.example?subject=" + subject + "&body=" + body},
        {"Pigeon", ""},
    };
    for (const auto &[provider, address] : cases)
        EXPECT_EQ(composeAddress(provider, draft, installation).toString(QUrl::FullyEncoded), address);
}

} // namespace
