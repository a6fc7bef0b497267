#pragma once
// The last look before every venue gets an e-mail of its own: the user may send one to himself first.
#include "core/async/task.h"

#include <QString>

class QWidget;

struct BulkEmailWarning {
    int venueCount = 0;
    QString testName, testEmail; // what stands in the fields at first
    std::function<Task<>(QWidget *context, QString name, QString email)> onSendTest;
};

struct BulkEmailResult {
    bool dontShowAgain = false;
};

Task<std::optional<BulkEmailResult>> showBulkEmailWarning(QWidget *context,
                                                          BulkEmailWarning warning); // none: don't send
