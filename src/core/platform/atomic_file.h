#pragma once
#include <QByteArray>
#include <QString>

#include <functional>
#include <stdexcept>

struct FileError : std::runtime_error {
    explicit FileError(const QString &what) : std::runtime_error(what.toStdString()) {}
};

// Writes to the name with ".tmp" appended, flushes it to the disk and moves it over the old file, which stays as it was
// until then and after a failure (FileError). Makes missing folders. May run on a worker, but not twice at a time for
// one path.
void writeFileAtomically(const QString &path, const QByteArray &content);

// What was renamed in the folder stays so after a power cut.
void syncFolder(const QString &folder);

// For tests: told each path before it is written, on the thread that writes. May throw a FileError, as a full disk does.
extern std::function<void(const QString &path)> beforeFileWrite;
