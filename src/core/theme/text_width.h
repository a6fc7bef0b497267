#pragma once
#include "core/theme/app_theme.h"

// Of a text in one line. Short ones are measured once: a page asks for the same words again and again.
double textWidth(const QString &text, const TextStyle &style);
