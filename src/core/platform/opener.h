#pragma once
// Hands links and files to the programs that the user has for them. Each answers whether one took it.
#include "core/async/task.h"
#include "core/state/scope.h"

#include <QUrl>

class Opener {
public:
    virtual ~Opener() = default;
    virtual bool openLink(const QUrl &link) = 0; // web and mail addresses only
    virtual bool openFile(const QString &path) = 0;
    virtual Task<bool> showInFolder(QString path) = 0; // the file manager, with the file selected
};

std::shared_ptr<Opener> systemOpener(Ref &ref);
inline constexpr Service<Opener> openerProvider{&systemOpener};
