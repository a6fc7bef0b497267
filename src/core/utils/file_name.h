#pragma once
#include <QString>

// A text as a part of a file's name: without the characters that names forbid, and no longer than they may be.
QString fileNamePart(QString text, const QString &replacement = "_");
