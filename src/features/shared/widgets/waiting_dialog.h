#pragma once
// Stands while the user waits for an answer from outside, and can give it up with "Cancel":
//     const Task<QByteArray> download = mailbox->downloadAttachment(id, messageId);
//     if (!co_await waitInDialog(this, {.title = "Opening Attachment", .text = name}, download.finish())) co_return;
#include "core/async/task.h"

#include <QString>

#include <functional>

class QWidget;

struct WaitingDialog {
    QString title, text;
    int maxLines = 0;    // of the text; 0: all
    QString action = {}; // what else the user may do meanwhile
    std::function<void(QWidget *dialog)> onAction = {};
};

// Whether the work is done, well or badly. What is done already shows nothing.
Task<bool> waitInDialog(QWidget *context, WaitingDialog dialog, Finish work);
