#include "features/shared/widgets/dialog_head.h"

#include "core/theme/app_colors.h"
#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/icon_badge.h"

#include <QBoxLayout>

QWidget *makeDialogHead(const DialogHead &head) {
    auto *view = new QWidget;
    auto *row = new QHBoxLayout(view);
    row->setSpacing(Space::m);
    if (head.onBack) {
        auto *back = new IconButton(AppIcon::arrowBack, "Back", {.minimumHeight = ButtonHeight::row});
        QObject::connect(back, &Button::clicked, view, head.onBack);
        row->addWidget(back);
    }
    if (head.badge) row->addWidget(iconBadge(*head.badge), 0, Qt::AlignVCenter);
    const bool isAlone = head.subtitle.isEmpty();
    auto *lines = new QVBoxLayout;
    lines->setSpacing(0);
    lines->addStretch();
    lines->addWidget(new TextLabel(
        head.title, {.role = isAlone ? TextRole::titleLarge : TextRole::titleMedium, .weight = 700, .maxLines = 1}));
    if (!isAlone)
        lines->addWidget(
            new TextLabel(head.subtitle, {.role = TextRole::bodySmall, .color = AppColors::subtleText, .maxLines = 2}));
    lines->addStretch();
    row->addLayout(lines, 1);
    return view;
}
