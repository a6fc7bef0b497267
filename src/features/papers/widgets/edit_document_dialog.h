#pragma once
// Lets the user write in the text of a contract or a press release.
//     const auto text = co_await editDocument(scope, screen, {.title = "Edit Document", .text = contract->content});
//     if (text) ... store it
#include "core/async/task.h"
#include "core/state/scope.h"

class QWidget;

struct EditedDocument {
    QString title;              // of the dialog
    QString name = {};          // of the document
    QString text = {};          // light markdown or HTML
    QStringList variables = {}; // offered for insertion
    QString placeholder = {};
    QString form; // under which UnsavedWork keeps what is written
};

Task<std::optional<QString>> editDocument(Scope &scope, QWidget *context, EditedDocument document); // none: unchanged
