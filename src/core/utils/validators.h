#pragma once
#include <QString>

bool isValidEmail(const QString &text);

// For a field that may stay empty: what is wrong with its text, or nothing.
QString validateEmail(const QString &text);
