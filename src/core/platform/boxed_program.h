#pragma once
// Runs a program on a file that came from a stranger. It runs in a box: without network, without the user's files, with
// nowhere to write, and only for so long and with so much memory. It ends with this program at the latest.
#include "core/async/task.h"
#include "core/platform/platform_error.h"

#include <QStringList>

#include <chrono>
#include <stop_token>

inline constexpr auto boxedFile = "/file"; // its path inside the box

struct BoxedProgram {
    QStringList command; // a program of this system, and its arguments
    QByteArray file;
    qsizetype mostOutput = 1'000'000;
    std::chrono::milliseconds longest{20'000};
};

// This machine can't make a box, or lacks the program.
struct NoBox : PlatformError {
    using PlatformError::PlatformError;
};

// What the program writes. Fails with PlatformError, which carries what it complained about, or why it was ended.
Task<QByteArray> runInBox(BoxedProgram program, std::stop_token stop = {});
