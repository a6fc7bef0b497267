#include "features/tours/providers/workspace_providers.h"

QString routeKey(const QList<GeoPoint> &waypoints) {
    QStringList points;
    for (const GeoPoint &point : waypoints)
        points << QString::number(point.latitude, 'f', 3) + ',' + QString::number(point.longitude, 'f', 3);
    return points.join('|');
}
