#pragma once
#include "core/theme/button_style.h"

// How a small button looks that stands among others on the card of a paper.
ButtonLook paperAction(AppIcon icon, std::optional<ThemeColor> color = {});
