#pragma once
#include "core/async/task.h"

class DeltaEdit;
class QWidget;

// Asks where the selected text of the template editor shall lead, or changes the link that the cursor stands in.
Task<> editLink(QWidget *context, DeltaEdit *edit);
