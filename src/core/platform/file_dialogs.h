#pragma once
// if (const auto path = co_await scope.read(fileDialogsProvider)->save({.title = "Save PDF As...", .name =
// "Invoice-7.pdf", .extension = "pdf"}))
#include "core/async/task.h"
#include "core/state/scope.h"

struct SaveDialog {
    QString title;
    QString name;      // proposed
    QString extension; // the only one allowed, without its dot; added when the user leaves it out
};

struct OpenDialog {
    QString title;
    QStringList extensions; // without their dots; none allows any file
};

class FileDialogs {
public:
    virtual ~FileDialogs() = default;
    // The chosen paths; nothing when the user cancels.
    virtual Task<std::optional<QString>> save(SaveDialog dialog) = 0;
    virtual Task<std::optional<QString>> openOne(OpenDialog dialog) = 0;
    virtual Task<QStringList> openSeveral(OpenDialog dialog) = 0;
    virtual Task<std::optional<QString>> chooseFolder(QString title) = 0; // in which several files are to be saved
};

std::shared_ptr<FileDialogs> systemFileDialogs(Ref &ref);
inline constexpr Service<FileDialogs> fileDialogsProvider{&systemFileDialogs};
