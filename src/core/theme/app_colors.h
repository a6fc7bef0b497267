#pragma once
// Colours that screens use beside those of the theme. All but the last four follow its brightness.
#include <QColor>

struct AppColors {
    static QColor subtleText();
    static QColor disabledText();
    static QColor elevatedCardBackground();
    static QColor cardBackground();
    static QColor divider();
    static QColor readOnlyField();

    // Of words: "Paid", "Not sent yet", "Enter a name". The bright colours can't be read on light ground.
    static QColor positiveText();
    static QColor pendingText();
    static QColor errorText();

    static QColor barrier();
    static QColor positiveBackground();
    static QColor errorBackground();
    static QColor pendingBackground();
};
