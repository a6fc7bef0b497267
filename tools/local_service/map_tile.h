#pragma once
#include <QByteArray>

namespace local_service {

// One tile of a world map in the usual web projection, 256 pixels wide, as PNG.
QByteArray mapTile(int zoom, int column, int row);

} // namespace local_service
