#pragma once
// What names a dialog, at its top: a badge, the title, and what it is about.
#include "core/theme/icons.h"

#include <functional>
#include <optional>

class QWidget;

struct DialogHead {
    std::optional<AppIcon> badge;
    QString title;
    QString subtitle = {};
    std::function<void()> onBack = {}; // with it a back button comes first; Escape does the same
};
QWidget *makeDialogHead(const DialogHead &head);
