#pragma once
#include <QString>

#include <stdexcept>

// What the system of this machine refused; the text says why, for the log and for people.
struct PlatformError : std::runtime_error {
    explicit PlatformError(const QString &what) : std::runtime_error(what.toStdString()) {}
};

struct StayedLocked : PlatformError { // it is there, but its user didn't unlock it
    using PlatformError::PlatformError;
};
