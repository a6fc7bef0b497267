#pragma once
// Hands links and files to the programs that the user has for them. Each answers whether one took it, which may take some
// seconds.
#include "core/async/task.h"
#include "core/platform/desktop_failures.h"
#include "core/state/scope.h"

#include <QUrl>

class Opener {
public:
    virtual ~Opener() = default;
    virtual Task<bool> openLink(QUrl link) = 0; // web and mail addresses only
    virtual bool openFile(const QString &path) = 0;
    virtual Task<bool> showInFolder(QString path) = 0; // the file manager, with the file selected
};

std::shared_ptr<Opener> systemOpener(Ref &ref);
inline constexpr Service<Opener> openerProvider{&systemOpener};

// For what the user has clicked: he is told when nothing opens it.
Task<bool> openOrTell(std::shared_ptr<Opener> opener, QUrl link, std::shared_ptr<DesktopFailures> failures);
void followLink(Scope &scope, const QUrl &link);
