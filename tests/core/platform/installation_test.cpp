#include "core/platform/installation.h"

#include <gtest/gtest.h>

namespace {

Installation read(QHash<QString, QString> variables) {
    return readInstallation([&variables](const char *name) { return variables.value(name); });
}

TEST(Installation, WhatBelongsToOneInstallationHasNoDefault) {
    const Installation empty = read({});
    EXPECT_TRUE(empty.site.isEmpty());
    EXPECT_TRUE(empty.siteDomain.isEmpty());
    EXPECT_TRUE(empty.publicSite.isEmpty());
    EXPECT_EQ(empty.images, Installation::ImageStorage());
    EXPECT_TRUE(empty.oauth.id.isEmpty() && empty.oauth.secret.isEmpty());
    EXPECT_TRUE(empty.supportMailbox.isEmpty());
}

TEST(Installation, TheSiteGivesWhatIsNotSetItself) {
    const Installation one = read({{"VELQUARIN_SITE", " https://www.velquarin.example/ "}});
    EXPECT_EQ(one.site, QUrl("https://www.velquarin.example"));
    EXPECT_EQ(one.siteDomain, "velquarin.example");
    EXPECT_EQ(one.publicSite, one.site);
    EXPECT_EQ(one.advanceForm, "https://www.velquarin.example/advance/?tour_id={tour}&token={token}");

    const Installation two = read({{"VELQUARIN_SITE", "http://localhost:8080"},
                                   {"VELQUARIN_PUBLIC_SITE", "https://tours.example"},
                                   {"VELQUARIN_BACKUP_ADDRESS", "127.0.0.1:8080"}});
    EXPECT_EQ(two.siteDomain, "localhost");
    EXPECT_EQ(two.publicSite, QUrl("https://tours.example"));
    EXPECT_EQ(two.backupAddress, "127.0.0.1");
    EXPECT_EQ(two.backupPort, 8080);
}

} // namespace
