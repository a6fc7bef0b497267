#include "core/widgets/map_view.h"

#include "support/fake_platform.h"
#include "support/page_server.h"
#include "support/run_loop.h"
#include "support/shown.h"

#include <QtTest>
#include <QtWidgets>
#include <gtest/gtest.h>

namespace {

constexpr GeoPoint leeds{53.8, -1.55}, oslo{59.91, 10.75}, madrid{40.42, -3.7};

// Its tiles tell their zoom by their colour.
QColor colorOfZoom(int zoom) { return QColor::fromHsv(20 * zoom, 255, 255).toRgb(); }

PageServer::Answer tileAt(const QString &path) {
    QImage image(tileSide, tileSide, QImage::Format_RGB32);
    image.fill(colorOfZoom(path.section('/', 1, 1).toInt()));
    QByteArray file;
    QBuffer buffer(&file);
    image.save(&buffer, "PNG");
    return {.body = file, .type = "image/png"};
}

class MapViewTest : public testing::Test {
protected:
    MapViewTest() {
        site.answerTo = &tileAt;
        scope.provide(installationProvider, Installation{.tiles = QUrl(site.address(""))});
        map = std::make_unique<MapView>(scope);
        map->resize(800, 600);
        showActive(*map);
    }

    QPoint pinAt(const GeoPoint &place) const { return map->pixelOf(projected(place)) - QPoint(0, 10); }
    QColor seenAt(QPoint pixel) const { return map->grab().toImage().pixelColor(pixel); }
    bool comesToShow(QPoint pixel, const QColor &color) const {
        return runUntil([&] { return seenAt(pixel) == color; });
    }

    PageServer site;
    Scope scope;
    FakePlatform machine{scope};
    std::unique_ptr<MapView> map;
};

TEST_F(MapViewTest, AClickOpensThePinThatLiesOnTop) {
    map->setPins(
        {{leeds, Qt::red}, {{}, Qt::red}, {GeoPoint{qQNaN(), 0}, Qt::red}, {oslo, Qt::red}, {leeds, Qt::blue}});
    map->showAll({leeds, oslo, {1000, 1000}});
    QSignalSpy pins(map.get(), &MapView::pinClicked), ground(map.get(), &MapView::groundClicked);
    QTest::mouseClick(map.get(), Qt::LeftButton, {}, pinAt(leeds));
    QTest::mouseClick(map.get(), Qt::LeftButton, {}, pinAt(oslo));
    ASSERT_EQ(pins.size(), 2);
    EXPECT_EQ(pins[0][0], 4);
    EXPECT_EQ(pins[1][0], 3);
    QTest::mouseClick(map.get(), Qt::LeftButton, {}, {400, 580});
    EXPECT_EQ(ground.size(), 1);
    EXPECT_EQ(pins.size(), 2);
}

TEST_F(MapViewTest, ALabelBelongsToItsPinAndHidesNoOther) {
    const GeoPoint bradford{53.79, -1.75};
    map->setPins({{bradford, Qt::red, "Bradford"}, {leeds, Qt::red, "Leeds"}, {oslo, Qt::red, "Oslo"}});
    map->showAll({leeds, oslo});
    QSignalSpy pins(map.get(), &MapView::pinClicked);
    const QPoint above(0, MapPins::height);
    for (const GeoPoint &place : {oslo, leeds}) QTest::mouseClick(map.get(), Qt::LeftButton, {}, pinAt(place) - above);
    ASSERT_EQ(pins.size(), 2);
    EXPECT_EQ(pins[0][0], 2);
    EXPECT_EQ(pins[1][0], 1);
}

TEST_F(MapViewTest, ALabelIsWholeWhileItsPinIsInSight) {
    map->setPins({{leeds, Qt::red, "The Assembly Rooms in Leeds"}});
    map->showAll({leeds, oslo});
    const QPoint from = pinAt(leeds), atTheEdge(15, from.y());
    QTest::mousePress(map.get(), Qt::LeftButton, {}, from);
    for (const QPoint &to : {(from + atTheEdge) / 2, atTheEdge}) QTest::mouseMove(map.get(), to);
    QTest::mouseRelease(map.get(), Qt::LeftButton, {}, atTheEdge);
    QSignalSpy pins(map.get(), &MapView::pinClicked);
    QTest::mouseClick(map.get(), Qt::LeftButton, {}, atTheEdge + QPoint(110, -MapPins::height));
    EXPECT_EQ(pins.size(), 1);
}

TEST_F(MapViewTest, ALineIsSeenInEveryCopyOfTheWorld) {
    const auto isBlue = [this](const GeoPoint &place, double copy) {
        return seenAt(map->pixelOf(projected(place) + QPointF(copy, 0))) == QColor(Qt::blue);
    };
    map->resize(2000, 600);
    map->setLines({{.points = {{20, -40}, {20, 0}, {20, 40}}, .color = Qt::blue}});
    for (int copy : {0, 1}) EXPECT_TRUE(isBlue({20, -10}, copy)) << copy;
    EXPECT_FALSE(isBlue({20, 60}, 0));
}

TEST_F(MapViewTest, AllPlacesAreBesideWhatCoversTheMap) {
    map->setCovered({400, 0, 0, 0});
    map->showAll({leeds, oslo, madrid});
    for (const GeoPoint &place : {leeds, oslo, madrid}) EXPECT_GE(map->pixelOf(projected(place)).x(), 400);
    map->showAll({leeds}, 11);
    EXPECT_EQ(map->camera().zoom, 11);
    EXPECT_NEAR(map->pixelOf(projected(leeds)).x(), 600, 1);
}

TEST_F(MapViewTest, ADragTakesTheMapAlongAndClicksNothing) {
    map->setPins({{leeds, Qt::red}});
    map->showAll({leeds, oslo});
    QSignalSpy pins(map.get(), &MapView::pinClicked);
    const QPoint from = pinAt(leeds), way(120, -60);
    QTest::mousePress(map.get(), Qt::LeftButton, {}, from);
    QTest::mouseMove(map.get(), from + way / 2);
    QTest::mouseMove(map.get(), from + way);
    QTest::mouseRelease(map.get(), Qt::LeftButton, {}, from + way);
    EXPECT_LE((pinAt(leeds) - from - way).manhattanLength(), 2);
    EXPECT_EQ(pins.size(), 0);
}

TEST_F(MapViewTest, WorksByKeyboard) {
    map->setPins({{leeds, Qt::red}, {madrid, Qt::red}});
    map->showAll({leeds, oslo, madrid});
    const MapCamera before = map->camera();
    QTest::keyClick(map.get(), Qt::Key_Plus);
    EXPECT_EQ(map->camera(), before.zoomed(before.zoom + 1));
    QTest::keyClick(map.get(), Qt::Key_Minus);
    for (int i = 0; i < 3; ++i) QTest::keyClick(map.get(), Qt::Key_Down);
    QSignalSpy pins(map.get(), &MapView::pinClicked);
    QTest::keyClick(map.get(), Qt::Key_Return);
    ASSERT_EQ(pins.size(), 1);
    EXPECT_EQ(pins[0][0], 1);
    for (int i = 0; i < 30; ++i) QTest::keyClick(map.get(), Qt::Key_Plus);
    EXPECT_EQ(map->camera().zoom, MapCamera::mostZoom);
}

TEST_F(MapViewTest, ALargerTileStandsInForOneThatIsMissing) {
    constexpr QPoint middle(400, 300);
    const int zoom = int(map->camera().zoom);
    ASSERT_TRUE(comesToShow(middle, colorOfZoom(zoom)));
    site.answerTo = [](const QString &) { return PageServer::Answer{.status = "503 Service Unavailable"}; };
    const qsizetype before = site.requests.size();
    QTest::keyClick(map.get(), Qt::Key_Plus);
    QTest::keyClick(map.get(), Qt::Key_Plus);
    ASSERT_TRUE(runUntil([&] { return map->grab(), site.requests.size() > before + 6; }));
    EXPECT_EQ(seenAt(middle), colorOfZoom(zoom));
    site.answerTo = &tileAt;
    machine.connectivity->change({Connection::Wifi});
    EXPECT_TRUE(comesToShow(middle, colorOfZoom(zoom + 2)));
}

TEST_F(MapViewTest, KeepsAllInSightUntilTheUserMovesIt) {
    map->showAll({leeds, madrid});
    const double wide = map->camera().zoom;
    map->resize(240, 200);
    EXPECT_LT(map->camera().zoom, wide);
    map->resize(800, 600);
    EXPECT_EQ(map->camera().zoom, wide);
    QTest::keyClick(map.get(), Qt::Key_Left);
    const MapCamera chosen = map->camera();
    map->resize(240, 200);
    EXPECT_EQ(map->camera(), chosen);
}

TEST_F(MapViewTest, LeadsBackToAllPins) {
    map->setPins({{leeds, Qt::red}, {{}, Qt::red}, {oslo, Qt::red}});
    map->showAll({leeds, oslo}, 11);
    const MapCamera before = map->camera();
    for (int i = 0; i < 3; ++i) QTest::keyClick(map.get(), Qt::Key_Down);
    ASSERT_TRUE(map->wasMoved());
    QTest::mouseClick(findShown<QAbstractButton>(*map, "Show all places"), Qt::LeftButton);
    EXPECT_EQ(map->camera(), before);
    EXPECT_FALSE(map->wasMoved());
}

TEST_F(MapViewTest, NamesWhoseDataItShows) {
    QTest::mouseClick(findShown<QAbstractButton>(*map, "© OpenStreetMap contributors"), Qt::LeftButton);
    EXPECT_EQ(machine.opener->links, QList<QUrl>{QUrl("https://www.openstreetmap.org/copyright")});
}

} // namespace
