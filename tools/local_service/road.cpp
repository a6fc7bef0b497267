#include "local_service/road.h"

#include <QtMath>

namespace local_service {

Road roadThrough(const QList<Point> &stops) {
    Road road{{stops.first()}, 0};
    for (qsizetype i = 1; i < stops.size(); ++i) {
        const Point from = stops[i - 1], to = stops[i];
        const double north = to.latitude - from.latitude, east = to.longitude - from.longitude;
        const int steps = std::clamp(int(kilometresBetween(from, to) * 10), 2, 20'000); // as detailed as real ones
        for (int step = 1; step <= steps; ++step) {
            const double part = double(step) / steps;
            const double aside = 0.05 * std::sin(part * M_PI) * std::sin(part * 9 + double(i)) +
                                 0.012 * std::sin(part * M_PI) * std::sin(part * 31);
            const Point next{from.latitude + north * part + east * aside, from.longitude + east * part - north * aside};
            road.kilometres += kilometresBetween(road.points.last(), next);
            road.points << next;
        }
    }
    return road;
}

} // namespace local_service
