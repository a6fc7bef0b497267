#pragma once
// Lets the user draw a signature. The answer is a PNG file.
#include "core/async/task.h"

#include <optional>

class QWidget;

Task<std::optional<QByteArray>> showSignatureDrawingDialog(QWidget *context);
