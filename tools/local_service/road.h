#pragma once
#include "local_service/places.h"

namespace local_service {

struct Road {
    QList<Point> points;
    double kilometres = 0;
};
Road roadThrough(const QList<Point> &stops); // bends a little, as roads do

} // namespace local_service
