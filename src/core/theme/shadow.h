#pragma once
// Shadows of boxes with round corners, painted from small pictures that are made once for each kind and pixel ratio.
#include "core/theme/app_styles.h"

class QPainter;
class QRectF;

void paintShadow(QPainter &painter, const QRectF &box, double radius, const BoxShadow &shadow);
QRectF shadowBounds(const QRectF &box, const BoxShadow &shadow);
