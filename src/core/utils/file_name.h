#pragma once
#include <QString>

// A text without the characters that file names forbid.
QString fileNamePart(QString text, const QString &replacement = "_");
