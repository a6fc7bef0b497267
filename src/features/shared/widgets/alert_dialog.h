#pragma once
// Tells why something can't be done. The user can only agree.
#include "core/async/task.h"
#include "core/theme/icons.h"

class QWidget;

struct Alert {
    QString title, text;
    AppIcon icon = AppIcon::error;
};
Task<> showAlert(QWidget *context, Alert alert);
