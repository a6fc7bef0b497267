#include "features/shared/widgets/icon_badge.h"

#include "core/widgets/card.h"
#include "core/widgets/icon_label.h"

#include <QBoxLayout>

QWidget *iconBadge(AppIcon icon) {
    const auto tint = [] { return withOpacity(AppTheme::current().primary, 0.12); };
    auto *badge = new Card({.background = +tint, .border = std::nullopt, .radius = Radius::control});
    badge->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    auto *inside = new QVBoxLayout(badge);
    inside->setContentsMargins(Space::s, Space::s, Space::s, Space::s);
    inside->addWidget(new IconLabel(icon, {.color = &AppTheme::selectedTab, .size = 20}));
    return badge;
}
