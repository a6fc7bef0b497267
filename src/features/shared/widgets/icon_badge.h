#pragma once
// An icon on a tinted square, before the title of a dialog.
#include "core/theme/icons.h"

class QWidget;

QWidget *iconBadge(AppIcon icon);
