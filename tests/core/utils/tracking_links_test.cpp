#include "core/utils/tracking_links.h"

#include <gtest/gtest.h>

namespace {

TEST(TrackingLinks, MarkTheOwnSiteAlone) {
    const std::pair<const char *, const char *> cases[] = {
        {"https://velquarin.example/docs#top", "https://velquarin.example/docs?source=app#top"},
        {"https://www.velquarin.example/?a=1&a=2%2B3&source=app",
         "https://www.velquarin.example/?a=1&a=2%2B3&source=app"},
        {"https://velquarin.example/?source=mail&b=x+y&source=web", "https://velquarin.example/?source=app&b=x+y"},
        {"https://venue.example/?redirect_url=https%3A%2F%2Fvelquarin.example%2F",
         "https://venue.example/?redirect_url=https%3A%2F%2Fvelquarin.example%2F"},
        {"https://velquarin.example/?source=app&redirect_url=https%3A%2F%2Fvelquarin.example%2Fa%3Fb%3D1",
         "https://velquarin.example/"
         "?source=app&redirect_url=https%3A%2F%2Fvelquarin.example%2Fa%3Fb%3D1%26source%3Dapp"},
        {"https://velquarin.example/?source=app&redirect_url=https%3A%2F%2Fvenue.example%2F&redirect_url=%2Fhome",
         "https://velquarin.example/?source=app&redirect_url=https%3A%2F%2Fvenue.example%2F&redirect_url=%2Fhome"},
        {"mailto:jane@velquarin.example", "mailto:jane@velquarin.example"},
    };
    for (const auto &[address, tracked] : cases) {
        const QUrl marked = withTracking(QUrl(address), "velquarin.example");
        EXPECT_EQ(marked.toString(QUrl::FullyEncoded).toStdString(), tracked);
        EXPECT_EQ(withTracking(marked, "velquarin.example"), marked);
    }
    EXPECT_EQ(withTracking(QUrl("https://venue.example/"), ""), QUrl("https://venue.example/"));
}

} // namespace
