#pragma once
// In the middle of a page that has no messages to show.
#include "core/theme/icons.h"

#include <QString>

class QWidget;

struct MessageNotice {
    AppIcon icon;
    QString title;
    QString text = {};
    QWidget *action = nullptr; // below them
    ThemeColor color = &AppTheme::selectedTab;
    ThemeColor tint = &AppTheme::primary;
    int iconBox = 64;
    bool isRound = false;
};
QWidget *makeMessageNotice(const MessageNotice &notice);
