#include "core/services/tile_source.h"

#include "support/fake_clock.h"
#include "support/fake_platform.h"
#include "support/page_server.h"
#include "support/run_loop.h"

#include <QBuffer>
#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {

constexpr MapTile tile{2, 1, 3}, other{2, 2, 3};
const QString tilePath = "/2/1/3.png", otherPath = "/2/2/3.png";

PageServer::Answer picture(const QByteArray &cacheControl) {
    QImage image(tileSide, tileSide, QImage::Format_RGB32);
    image.fill(Qt::blue);
    QByteArray file;
    QBuffer buffer(&file);
    image.save(&buffer, "PNG");
    return {.body = file, .type = "image/png", .headers = "Cache-Control: " + cacheControl + "\r\n"};
}

class TileSourceTest : public testing::Test {
protected:
    std::unique_ptr<TileSource> open(const QList<MapTile> &tiles) {
        auto source =
            std::make_unique<TileSource>(TileSource::Needs{.server = QUrl(address),
                                                           .introduction = "Velquarin/2.0 (crew@tour.example)",
                                                           .folder = disk.path(),
                                                           .side = 320,
                                                           .clock = clock,
                                                           .connectivity = connectivity});
        source->want(&map, tiles);
        return source;
    }
    static bool hasCome(const TileSource &source, const MapTile &wanted) {
        return runUntil([&] { return source.known(wanted); });
    }

    PageServer site;
    const QString address = site.address("");
    const QTemporaryDir disk;
    const QObject map;
    const std::shared_ptr<FakeClock> clock = std::make_shared<FakeClock>();
    const std::shared_ptr<FakeConnectivity> connectivity = std::make_shared<FakeConnectivity>();
};

TEST_F(TileSourceTest, KeepsTilesAsTheServerAllows) {
    site.answers = {{tilePath, picture("max-age=3600")}, {otherPath, picture("no-store")}};
    {
        const auto source = open({tile, other});
        ASSERT_TRUE(hasCome(*source, tile) && hasCome(*source, other));
        EXPECT_EQ(source->known(tile)->size(), QSize(320, 320)) << "as it is painted";
        EXPECT_TRUE(site.heads.first().toLower().contains("user-agent: velquarin/2.0 (crew@tour.example)\r\n"));
    }
    site.requests.clear();
    const auto source = open({tile, other});
    ASSERT_TRUE(hasCome(*source, tile) && hasCome(*source, other));
    EXPECT_EQ(site.requests, QStringList(otherPath));
}

TEST_F(TileSourceTest, ShowsOldTilesWhereTheServerCantBeReached) {
    site.answers = {{tilePath, picture("max-age=0")}};
    ASSERT_TRUE(hasCome(*open({tile}), tile));
    site.close();
    EXPECT_TRUE(hasCome(*open({tile}), tile));
}

TEST_F(TileSourceTest, AsksAgainLaterForWhatWasNoPicture) {
    site.answers = {{tilePath, {.body = "<h1>Hotel Wi-Fi</h1>", .headers = "Cache-Control: max-age=3600\r\n"}}};
    const auto source = open({tile});
    ASSERT_TRUE(runUntil([this] { return clock->waiting() == 1; }));
    EXPECT_FALSE(source->known(tile));
    clock->advance(10s);
    ASSERT_TRUE(runUntil([this] { return clock->waiting() == 1; }));
    EXPECT_EQ(site.requests.size(), 2) << "the page wasn't kept";

    site.answers = {{tilePath, picture("max-age=3600")}};
    connectivity->change({Connection::Ethernet});
    EXPECT_TRUE(hasCome(*source, tile)) << "at once in another network";
}

} // namespace
