#include "features/shared/widgets/link_row.h"

#include "core/theme/app_colors.h"
#include "core/widgets/card.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/icon_badge.h"

#include <QBoxLayout>

LinkRow::LinkRow(AppIcon icon, const QString &title, const QString &description, QWidget *parent)
    : LinkRow(new Card({.radius = Radius::control}), icon, title, description, parent) {}

LinkRow::LinkRow(Card *face, AppIcon icon, const QString &title, const QString &text, QWidget *parent)
    : AppTapArea(face, {.borderRadius = Radius::control}, parent),
      description(new TextLabel({}, {.role = TextRole::bodySmall, .color = AppColors::subtleText})) {
    auto *texts = new QVBoxLayout;
    texts->setSpacing(2);
    texts->addWidget(new TextLabel(title, {.weight = 600}));
    texts->addWidget(description);
    auto *row = new QHBoxLayout(face);
    row->setContentsMargins(Space::m, Space::m, Space::m, Space::m);
    row->setSpacing(Space::m);
    row->addWidget(iconBadge(icon));
    row->addLayout(texts, 1);
    row->addWidget(new IconLabel(AppIcon::chevronRight, {.color = &AppTheme::hint}));
    setAccessibleName(title);
    setDescription(text);
}

void LinkRow::setDescription(const QString &text) {
    description->setText(text);
    description->setVisible(!text.isEmpty());
    setAccessibleDescription(text);
}
