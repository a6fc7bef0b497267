#pragma once
// Asks for the description of a problem. What becomes of it is up to the caller.
#include "core/async/task.h"
#include "core/state/scope.h"

#include <QString>

#include <optional>

class QWidget;

struct ReportIssueDialog {
    // As typed, perhaps empty; none when it was closed.
    static Task<std::optional<QString>> show(Scope &scope, QWidget *context);
    static void keep(Scope &scope, const QString &description); // for the next time, until an empty one is kept
};
