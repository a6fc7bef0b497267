#pragma once
// Asks for the description of a problem. What becomes of it is up to the caller.
#include "core/async/task.h"

#include <QString>

#include <optional>

class QWidget;

struct ReportIssueDialog {
    static Task<std::optional<QString>> show(QWidget *context); // as typed, perhaps empty; none when it was closed
};
