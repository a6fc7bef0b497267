#include "features/papers/widgets/paper_action.h"

#include "core/theme/measures.h"
#include "core/widgets/button.h"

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

Button *PaperButtons::make(const QString &text, AppIcon icon, Action action, std::optional<ThemeColor> color) const {
    auto *button = new Button(text, paperAction(icon, color));
    QObject::connect(button, &Button::clicked, button, [of = *this, button, action] {
        (void)button->busyWhile(action(of.scope, button->window(), of.tourId, of.paper));
    });
    return button;
}
