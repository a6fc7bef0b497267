#pragma once
#include <QByteArray>
#include <QString>

#include <stdexcept>

struct FileError : std::runtime_error {
    explicit FileError(const QString &what) : std::runtime_error(what.toStdString()) {}
};

// Writes to the name with ".tmp" appended, flushes it to the disk and moves it over the old file, which stays as it was
// until then and after a failure (FileError). Makes missing folders. May run on a worker, but not twice at a time for
// one path.
void writeFileAtomically(const QString &path, const QByteArray &content);
