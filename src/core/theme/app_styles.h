#pragma once
// Shadows and a button that screens share.
#include "core/theme/button_style.h"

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
    static ButtonLook textButtonNoPadding();
};
