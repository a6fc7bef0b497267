#pragma once
// What the dialogs have in common in which the user corrects a saved venue.
#include "core/theme/icons.h"
#include "features/shared/widgets/custom_app_dialog.h"

struct Venue;
class QLayout;

AppDialogOptions dialogAbout(const Venue &venue, const QString &title, AppIcon icon);

// "Cancel" and "Save Changes", which is busy as long as that takes.
QLayout *saveButtons(std::function<void()> cancel, std::function<Task<>()> save);
