#pragma once
// How long a setlist takes, as far as its songs tell.
#include <QStringList>

#include <chrono>
#include <optional>

std::optional<std::chrono::seconds> durationIn(const QString &text); // "4:05", "1:02:30", "4 min", "4m 30s", 4'30"

struct RunningTime {
    std::chrono::seconds time{0};
    int untimed = 0; // songs whose duration is missing or can't be read
};
RunningTime runningTime(const QStringList &durations);
QString inWords(std::chrono::seconds time); // "48 min", "1 h 05 min"
