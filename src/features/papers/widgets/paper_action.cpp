#include "features/papers/widgets/paper_action.h"

#include "core/theme/measures.h"

ButtonLook paperAction(AppIcon icon, std::optional<ThemeColor> color) {
    return {.kind = ButtonKind::text,
            .icon = icon,
            .foreground = color.value_or(ThemeColor(&AppTheme::text)),
            .padding = QSize(Space::s, 0),
            .weight = 600,
            .fontSize = 12,
            .iconSize = 14,
            .minimumHeight = ButtonHeight::row};
}
