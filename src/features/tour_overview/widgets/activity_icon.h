#pragma once
#include "core/theme/icons.h"

#include <QString>

AppIcon iconOfActivity(const QString &activity);
