#include "core/http/outside_http_client.h"

#include "core/log/log_service.h"
#include "core/platform/installation.h"
#include "core/widgets/web_picture.h"
#include "support/page_server.h"
#include "support/run_loop.h"

#include <QBuffer>
#include <QWidget>
#include <gtest/gtest.h>

namespace {

QByteArray png() {
    QBuffer file;
    QImage(8, 8, QImage::Format_RGB32).save(&file, "PNG");
    return file.data();
}

} // namespace

// The picture of a page, of an artist or of somebody else's tour may have any address.
TEST(OutsideHttpClient, PicturesComeFromTheInstallationsOwnSiteAndNotFromOtherServicesOfThisMachine) {
    PageServer site, router;
    for (PageServer *each : {&site, &router}) each->answers["/logo.png"] = {.body = png(), .type = "image/png"};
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

// Unpacked it would stop the window.
TEST(OutsideHttpClient, APictureMayNotComePackedFromManyMegabytes) {
    PageServer site;
    site.answers["/packed.png"] = {.body = qCompress(png() + QByteArray(10'000'000, 'x')).mid(4),
                                   .type = "image/png",
                                   .headers = "Content-Encoding: deflate\r\n"};
    Scope scope;
    scope.provide(installationProvider, Installation{.site = QUrl(site.address(""))});
    const auto log = scope.read(logServiceProvider);
    log->init();
    QWidget card;
    WebPicture logo(scope, &card);
    logo.setAddress(site.address("/packed.png"));
    const auto isRefused = [&log] { return log->lines().join('\n').contains("packed.png can't be loaded"); };
    EXPECT_TRUE(runUntil([&] { return logo.isThere() || isRefused(); }));
    EXPECT_FALSE(logo.isThere());
}
