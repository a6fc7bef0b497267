#pragma once
// ZIP archives of whole folders. For a worker; failures are PlatformErrors.
#include <QString>

void packFolder(const QString &folder, const QString &archive, const QString &comment = {});

// Entries that would lie outside the folder are left out. The folder is made when it is missing. A small archive can hold
// more than the disk: then nothing is unpacked. Gives the comment.
QString unpackInto(const QString &archive, const QString &folder);
QString unpackInto(const QString &archive, const QString &folder, quint64 room); // in bytes
