#pragma once
#include "core/async/task.h"

#include <QStringList>

#include <chrono>

struct Program {
    QString name; // found on the user's path, no shell in between
    QStringList arguments;
    QByteArray input;
    std::optional<std::chrono::milliseconds> settled; // still running after this time, it counts as done and runs on
    std::function<void()> failedLater = {};           // after that
};

// What it wrote, when it has ended well; else fails with PlatformError, which carries what it complained about.
Task<QByteArray> runProgram(Program program);
