#pragma once
// Puts a theme in force in every window of the application.
#include "core/theme/app_theme.h"

class QObject;
class Scope;

void applyTheme(const AppTheme &theme);              // at once; the first call installs the application's style
void fadeToTheme(const AppTheme &theme);             // the same, while a picture of the old look fades out
void followThemeMode(Scope &scope, QObject *window); // applies the chosen mode now, and fades when it changes
