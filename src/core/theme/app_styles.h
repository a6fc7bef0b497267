#pragma once
// Shadows that screens share.
#include <QColor>
#include <QList>
#include <QPointF>

struct BoxShadow {
    QColor color;
    QPointF offset;
    double blurRadius = 0;
    bool operator==(const BoxShadow &) const = default;
};

struct AppStyles {
    static QList<BoxShadow> shadowSubtle();
    static QList<BoxShadow> shadowMedium();
    static QList<BoxShadow> shadowElevated();
    static QList<BoxShadow> shadowPrimaryGlow();
};
