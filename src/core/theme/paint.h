#pragma once
// What the style and the widgets paint with: boxes with round corners, and text that fits.
#include "core/theme/app_theme.h"

#include <QPainter>

struct Box {
    QColor fill = Qt::transparent;
    QColor border = Qt::transparent;
    double radius = 0;
    double borderWidth = 1;
    Qt::Edges open = {}; // where the box goes on: no border and no round corners
};
void paintBox(QPainter &painter, const QRectF &rect, const Box &box);
void paintText(QPainter &painter, const QRectF &rect, const QString &text, const TextStyle &style,
               Qt::Alignment alignment = Qt::AlignCenter); // one line, cut with an ellipsis
QStringList breakLines(const QString &text, const QFont &font, double width,
                       int maxLines); // the last is cut with an ellipsis when there are more; 0: as many as it takes
void paintChevron(QPainter &painter, const QRectF &box, Qt::ArrowType direction, QColor color);

QColor blend(QColor below, QColor above); // "above" with its opacity, laid over "below"
