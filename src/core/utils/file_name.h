#pragma once
#include <QString>

// A text as a part of a file's name: without the characters that names forbid, and so short that the whole name stays
// below the 255 bytes that disks take. Of several parts each gets less.
QString fileNamePart(QString text, const QString &replacement = "_", int mostBytes = 150);
