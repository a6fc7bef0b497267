#pragma once
// The map of a tour as its printed plan shows it: all of the route, and what it comes to.
#include "core/widgets/map_picture.h"

class TourPicture : public QObject {
public:
    explicit TourPicture(Scope &scope) : scope(scope), painter(scope) {}
    Task<QByteArray> take(QString tourId); // a PNG; empty while no place of the tour is known, or no map can be had

private:
    Scope &scope;
    MapPainter painter;
};
