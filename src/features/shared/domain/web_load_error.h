#pragma once
// What a failed page load means and how it is told.
#include <QString>

bool isAbortedLoad(int code, const QString &message); // only replaced by another one, or stopped
QString receivedErrorText(const QString &description);
QString loadErrorText(int code, const QString &message);
