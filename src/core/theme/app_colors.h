#pragma once
// Colours that screens use beside those of the theme. The first six follow its brightness.
#include <QColor>

struct AppColors {
    static QColor subtleText();
    static QColor disabledText();
    static QColor elevatedCardBackground();
    static QColor cardBackground();
    static QColor divider();
    static QColor readOnlyField();

    static QColor barrier();
    static QColor positiveBackground();
    static QColor errorBackground();
    static QColor pendingBackground();
};
