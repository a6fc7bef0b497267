#pragma once
// The application's yes-or-no question.
//     if (!co_await showConfirmationDialog(this, "Delete Tour?", "This can't be undone.", "Delete",
//                                          {.isDestructive = true}))
//         co_return;
#include "core/async/task.h"
#include "core/theme/icons.h"

#include <QString>

class QWidget;

struct ConfirmationOptions {
    bool isDestructive = false;
    bool leavesHouse = false;         // others get something that nobody can take back: Enter alone doesn't do it
    std::optional<AppIcon> icon = {}; // else a dustbin where something is destroyed
    bool requireHold = false;         // the confirm button must be held for 2 seconds
};

// True only when the user confirmed.
Task<bool> showConfirmationDialog(QWidget *context, QString title, QString content, QString confirmLabel,
                                  ConfirmationOptions options = {});

Task<bool> askToDiscard(QWidget *context); // what was entered and not saved
