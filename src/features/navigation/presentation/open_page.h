#pragma once
#include "core/async/task.h"
#include "features/navigation/providers/page_table.h"

// Opens a page over the whole window; ready when the user has gone back.
Task<> openPage(QWidget *context, AppPage page, WindowPageRequest request);
