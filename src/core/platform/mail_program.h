#pragma once
// Opens a draft in the user's mail program: openInMailProgram("xdg-open", {"mailto:jane@venue.example"}, failures)
// Fails with PlatformError when none takes it. One that is still open after some seconds has taken it, for some run
// until they are closed; when it fails after that, the user is told.
#include "core/async/task.h"
#include "core/platform/desktop_failures.h"

#include <QStringList>

Task<> openInMailProgram(QString tool, QStringList arguments, std::shared_ptr<DesktopFailures> failures);
