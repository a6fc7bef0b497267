#pragma once
// Asks whether the user wants reminders, and switches them on or off.
#include "core/async/task.h"

#include <functional>

class QWidget;
class Scope;

struct NotificationSwitch {
    std::function<Task<bool>()> requestAndEnable; // false when the system refuses
    std::function<void()> disable;
};

Task<> triggerNotificationPermissionFlow(QWidget *context, NotificationSwitch notifications);
Task<> triggerNotificationPermissionFlow(QWidget *context, Scope &scope); // the setting itself
