#pragma once
// Opens a draft in the user's mail program: openInMailProgram(QUrl("mailto:jane@venue.example?body=Hi"), {}, failures)
// Fails with PlatformError when none takes it. One that is still open after some seconds has taken it, for some run
// until they are closed; when it fails after that, the user is told.
#include "core/async/task.h"
#include "core/platform/desktop_failures.h"

#include <QStringList>
#include <QUrl>

Task<> openInMailProgram(QUrl draft, QStringList files, std::shared_ptr<DesktopFailures> failures);
