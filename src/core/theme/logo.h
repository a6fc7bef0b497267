#pragma once
// The application's sign: a route in the form of a V, on a round ground.
#include <QIcon>

class QPainter;

void paintLogo(QPainter &painter, const QRectF &box);
QIcon logoIcon(); // for windows and the taskbar
