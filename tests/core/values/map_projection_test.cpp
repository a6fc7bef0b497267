#include "core/values/map_projection.h"

#include <gtest/gtest.h>

namespace {

constexpr GeoPoint leeds{53.8, -1.55}, oslo{59.91, 10.75};

TEST(MapProjection, RefusesWhatIsNoPlace) {
    constexpr double none = std::numeric_limits<double>::quiet_NaN(), endless = std::numeric_limits<double>::infinity();
    for (const GeoPoint &place : {leeds, GeoPoint{-90, 180}}) EXPECT_TRUE(isOnEarth(place));
    for (const GeoPoint &place :
         {GeoPoint{none, 0}, GeoPoint{0, none}, GeoPoint{0, endless}, GeoPoint{90.1, 0}, GeoPoint{0, -180.1}})
        EXPECT_FALSE(isOnEarth(place)) << place.latitude << ' ' << place.longitude;
}

TEST(MapProjection, FindsTheTileOfAPlace) {
    const QPointF point = projected(leeds) * 64;
    EXPECT_EQ(int(point.x()), 31);
    EXPECT_EQ(int(point.y()), 20);
    EXPECT_NEAR(projected({-90, 0}).y(), 1, 1e-6);
}

TEST(MapProjection, WhatTheUserZoomsAtStaysUnderThePointer) {
    const QPointF pointer(300, -120);
    const MapCamera from{.centre = projected(leeds), .zoom = 5}, to = from.zoomed(9, pointer);
    const QPointF place = from.pointAt(pointer);
    for (const double progress : {0., 0.3, 0.8, 1.}) {
        const QPointF there = between(from, to, progress).pointAt(pointer);
        EXPECT_NEAR(there.x(), place.x(), 1e-9) << progress;
        EXPECT_NEAR(there.y(), place.y(), 1e-9) << progress;
    }
}

TEST(MapProjection, AllPlacesAreInSightAsNearAsTheyFit) {
    const QSizeF room(600, 400);
    const MapCamera camera = cameraOver({leeds, oslo}, room);
    const auto fits = [&](const MapCamera &each) {
        return QRectF(each.pointAt({-300, -200}), each.pointAt({300, 200})).contains(projected(leeds)) &&
               QRectF(each.pointAt({-300, -200}), each.pointAt({300, 200})).contains(projected(oslo));
    };
    EXPECT_TRUE(fits(camera));
    EXPECT_FALSE(fits(camera.zoomed(camera.zoom + 1)));
    EXPECT_EQ(cameraOver({leeds}, room).zoom, MapCamera::mostZoom);
    EXPECT_EQ(cameraOver({}, room), MapCamera());
}

TEST(MapProjection, TilesCoverTheViewWithoutGapsWhereverItIs) {
    struct Case {
        MapCamera camera;
        double ratio;
    };
    const MapCamera near{.centre = projected(oslo), .zoom = 11};
    for (const auto &[camera, ratio] :
         {Case{near, 1}, Case{near, 1.25}, Case{near, 2}, Case{{.centre = near.centre, .zoom = 6.37}, 1.5},
          Case{{.centre = {5000.99, 0.4}, .zoom = 18}, 2}, Case{{.centre = {-5000.01, 0.4}, .zoom = 18}, 1}}) {
        const MapFrame frame(camera, {640, 480}, ratio);
        qint64 covered = 0;
        QRegion all;
        for (const auto &[tile, box] : frame.tiles()) {
            EXPECT_TRUE(tile.column >= 0 && tile.column < 1 << tile.zoom) << tile.column;
            const QRect inside = box & QRect(QPoint(), frame.size);
            covered += qint64(inside.width()) * inside.height();
            all += inside;
        }
        EXPECT_EQ(all, QRegion(QRect(QPoint(), frame.size))) << camera.zoom << " at " << ratio;
        EXPECT_EQ(covered, qint64(frame.size.width()) * frame.size.height()) << "no two overlap";
    }
}

} // namespace
