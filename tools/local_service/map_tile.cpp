#include "local_service/map_tile.h"

#include "local_service/places.h"

#include "core/values/json.h"

#include <QBuffer>
#include <QFile>
#include <QGuiApplication>
#include <QImage>
#include <QPainter>
#include <QtMath>

namespace local_service {

namespace {

constexpr int side = 256;

// The whole world is one unit wide.
QPointF projected(double longitude, double latitude) {
    const double angle = qDegreesToRadians(std::clamp(latitude, -85.0, 85.0));
    return {(longitude + 180) / 360, (1 - std::log(std::tan(angle) + 1 / std::cos(angle)) / M_PI) / 2};
}

struct World { // Natural Earth's coasts and borders, which are in the public domain
    QList<QPolygonF> land, borders;
};

// Points are steps of hundredths of a degree, each from the one before. A line that crosses the date line goes on beyond
// the edge of the world.
QPolygonF readLine(const Json &steps) {
    constexpr qint64 round = 36000;
    QPolygonF line;
    qint64 x = 0, y = 0;
    for (qsizetype i = 0; i + 1 < steps.list().size(); i += 2) {
        const qint64 step = steps.list()[i].toInteger();
        x += std::abs(step) > round / 2 ? step - (step > 0 ? round : -round) : step;
        y += steps.list()[i + 1].toInteger();
        line << projected(double(x) / 100, double(y) / 100);
    }
    return line;
}

QPolygonF readCoast(const Json &steps) {
    QPolygonF coast = readLine(steps);
    const bool isRoundThePole = !coast.isEmpty() && std::abs(coast.last().x() - coast.first().x()) > 0.5;
    if (isRoundThePole) coast << QPointF(coast.last().x(), 1.1) << QPointF(coast.first().x(), 1.1);
    return coast;
}

const World &world() {
    static const World all = [] {
        World read;
        QFile file(LOCAL_SERVICE_FOLDER "/world.json");
        if (!file.open(QIODevice::ReadOnly)) return read;
        const Json json = Json::parse(QByteArrayView(file.readAll())).value_or(Json());
        for (const auto &line : json[u"land"].list()) read.land << readCoast(line);
        for (const auto &line : json[u"borders"].list()) read.borders << readLine(line);
        return read;
    }();
    return all;
}

void drawTowns(QPainter &painter, const QTransform &toTile, int zoom) {
    QFont font("Inter");
    font.setPixelSize(11);
    painter.setFont(font);
    for (const auto &place : places()) {
        const QPointF at = toTile.map(projected(place.centre.longitude, place.centre.latitude));
        if (!QRectF(-120, -20, side + 140, side + 40).contains(at)) continue;
        painter.setPen(Qt::NoPen);
        painter.setBrush(QColor(0x8a8f98));
        painter.drawEllipse(at, 2.2, 2.2);
        painter.setPen(QColor(0x5b616b));
        if (zoom >= 5) painter.drawText(at + QPointF(5, 4), place.city);
    }
}

void drawRoads(QPainter &painter, const QTransform &toTile, int zoom) {
    painter.setPen(QPen(QColor(0xf3d9a4), zoom >= 8 ? 3 : 1.4));
    for (const auto &from : places())
        for (const auto &to : places()) {
            if (&from >= &to || kilometresBetween(from.centre, to.centre) > 190) continue;
            painter.drawLine(toTile.map(projected(from.centre.longitude, from.centre.latitude)),
                             toTile.map(projected(to.centre.longitude, to.centre.latitude)));
        }
}

} // namespace

QByteArray mapTile(int zoom, int column, int row) {
    const double scale = side * std::pow(2.0, zoom);
    const QTransform toTile(scale, 0, 0, scale, -double(column) * side, -double(row) * side);
    const QRectF shown = toTile.inverted().mapRect(QRectF(-2, -2, side + 4, side + 4));
    QImage image(side, side, QImage::Format_RGB32);
    image.fill(QColor(0xcfe0ea));
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(QColor(0xb3c6d1), 1));
    painter.setBrush(QColor(0xf5f3ee));
    for (const auto &coast : world().land)
        for (const int round : {-1, 0, 1})
            if (const QPolygonF there = coast.translated(round, 0); there.boundingRect().intersects(shown))
                painter.drawPolygon(toTile.map(there));
    painter.setBrush(Qt::NoBrush);
    if (zoom >= 5) drawRoads(painter, toTile, zoom);
    painter.setPen(QPen(QColor(0xc9b8c9), 1, Qt::DashLine));
    for (const auto &border : world().borders)
        if (border.boundingRect().intersects(shown)) painter.drawPolyline(toTile.map(border));
    if (zoom >= 4 && qobject_cast<QGuiApplication *>(QCoreApplication::instance())) drawTowns(painter, toTile, zoom);
    painter.end();
    QByteArray png;
    QBuffer buffer(&png);
    image.save(&buffer, "PNG");
    return png;
}

} // namespace local_service
