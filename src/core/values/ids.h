#pragma once
#include <QString>

QString randomUuid(); // version 4, 3f0c...-...., without braces

// Whether a text from outside may become one folder or file name: no separator, no colon, neither "." nor ".." nor empty.
bool safePathPart(const QString &text);
