#include "features/shared/widgets/app_control_tile.h"

#include "core/theme/icons.h"
#include "core/theme/measures.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"
#include "core/widgets/tool_tip.h"
#include "features/shared/widgets/app_tap_area.h"

#include <QBoxLayout>
#include <QCheckBox>

AppControlTile::AppControlTile(const QString &label, bool value, const QString &toolTip, AppControlTileType,
                               QWidget *parent)
    : QWidget(parent), box(new QCheckBox) {
    box->setChecked(value);
    box->setAccessibleName(label);
    box->setAccessibleDescription(toolTip);
    auto *info = new IconLabel(AppIcon::info, {.color = &AppTheme::hint, .size = 16});
    setPlainToolTip(info, toolTip);

    auto *content = new QWidget;
    auto *row = new QHBoxLayout(content);
    row->setContentsMargins(Space::xs, 2, Space::xs, 2);
    row->addWidget(box);
    row->addSpacing(Space::s);
    row->addWidget(new TextLabel(label, {.maxLines = 2}));
    row->addSpacing(6);
    row->addWidget(info);
    row->addStretch();
    auto *area = new AppTapArea(content, {.borderRadius = Radius::small, .reachedByKeyboard = false});
    (new QVBoxLayout(this))->addWidget(area);

    connect(area, &AppTapArea::clicked, box, &QCheckBox::click);
    connect(box, &QCheckBox::toggled, this, &AppControlTile::changed);
}

bool AppControlTile::value() const { return box->isChecked(); }

#include "moc_app_control_tile.cpp"
