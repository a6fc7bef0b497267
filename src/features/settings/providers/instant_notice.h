#pragma once
#include "core/state/scope.h"

// On the user's desktop, where he wants notifications: that something is done which he may have waited for elsewhere.
void notifyNow(Scope &scope, const QString &text);
