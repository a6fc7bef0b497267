#pragma once
#include "core/theme/app_theme.h"

// What is shown of a text that nobody reads to its end. A stranger can write megabytes, which take minutes to lay out.
QString shownPart(const QString &text);

// Of a text in one line. Short ones are measured once: a page asks for the same words again and again.
double textWidth(const QString &text, const TextStyle &style);
