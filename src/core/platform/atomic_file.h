#pragma once
#include <QByteArray>
#include <QString>

// Writes to the name with ".tmp" appended, flushes it and moves it over the old file. The old content stays until the new one is
// safe on disk; a failure throws FileError and leaves the old file as it was. Makes missing folders. May run on a worker.
void writeFileAtomically(const QString &path, const QByteArray &content);

struct FileError : std::runtime_error {
    explicit FileError(const QString &what) : std::runtime_error(what.toStdString()) {}
};
