#pragma once
// Asks for a time of day, or for a day and its time.
#include "core/async/task.h"
#include "core/values/date_time.h"

#include <QTime>

class QWidget;

struct AppTimePicker {
    static Task<std::optional<QTime>> pickTime(QWidget *context, QTime initial); // none when it was cancelled

    // From today on. When only the time is cancelled, it is the day's midnight.
    static Task<std::optional<DateTime>> pickDateTime(QWidget *context, DateTime now, std::optional<DateTime> initial);
};
