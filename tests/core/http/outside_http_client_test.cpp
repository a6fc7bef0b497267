#include "core/http/outside_http_client.h"

#include "core/platform/installation.h"
#include "core/widgets/web_picture.h"
#include "support/page_server.h"
#include "support/run_loop.h"

#include <QBuffer>
#include <QWidget>
#include <gtest/gtest.h>

// The picture of a page, of an artist or of somebody else's tour may have any address.
TEST(OutsideHttpClient, PicturesComeFromTheInstallationsOwnSiteAndNotFromOtherServicesOfThisMachine) {
    QBuffer png;
    png.open(QIODevice::WriteOnly);
    QImage(8, 8, QImage::Format_RGB32).save(&png, "PNG");
    PageServer site, router;
    for (PageServer *each : {&site, &router}) each->answers["/logo.png"] = {.body = png.data(), .type = "image/png"};
    site.answers["/moved.png"] = {.status = "302 Found",
                                  .headers = "Location: " + router.address("/logo.png").toUtf8() + "\r\n"};
    Scope scope;
    scope.provide(installationProvider, Installation{.site = QUrl(site.address(""))});
    QWidget card;
    WebPicture logo(scope, &card), other(scope, &card);
    other.setAddress(router.address("/logo.png"));
    logo.setAddress(site.address("/logo.png"));
    const auto http = scope.read(outsideHttpClientProvider);
    for (const QString &address : {router.address("/logo.png"), site.address("/moved.png")})
        EXPECT_THROW(resultOf(http->send({.url = QUrl(address)})), HttpFailure) << address;
    EXPECT_TRUE(runUntil([&logo] { return logo.isThere(); }));
    EXPECT_EQ(router.requests, QStringList());
}
