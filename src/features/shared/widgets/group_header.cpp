#include "features/shared/widgets/group_header.h"

#include "core/theme/measures.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/pill.h"
#include "core/widgets/text_label.h"

#include <QBoxLayout>

GroupHeader::GroupHeader()
    : icon(new IconLabel(AppIcon::place, {.color = &AppTheme::primary, .size = 18})),
      title(new TextLabel({}, {.role = TextRole::titleMedium, .weight = 700, .maxLines = 1})),
      badge(new Pill) {
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(0, Space::s, 0, 0);
    row->setSpacing(Space::s);
    row->addWidget(icon);
    row->addWidget(title, 1);
    row->addWidget(badge);
}

void GroupHeader::show(AppIcon sign, const QString &name, const QString &count) {
    icon->setIcon(sign);
    title->setText(name);
    badge->setText(count);
}
