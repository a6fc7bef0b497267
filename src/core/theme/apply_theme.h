#pragma once
// Puts a theme in force in every window of the application.
#include "core/theme/app_theme.h"

void applyTheme(const AppTheme &theme);  // at once; the first call installs the application's style
void fadeToTheme(const AppTheme &theme); // the same, while a picture of the old look fades out
