#pragma once
#include <QString>

// What is wrong with what a tour tells journalists of its press contact; nothing when it is right or empty.
QString problemWithEmail(const QString &text);
QString problemWithPhone(const QString &text);
