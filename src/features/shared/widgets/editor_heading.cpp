#include "features/shared/widgets/editor_heading.h"

#include "core/theme/app_colors.h"
#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"

#include <QBoxLayout>

EditorHeading::EditorHeading(EditorHeadingSpec spec, QWidget *parent)
    : QWidget(parent), title(new TextLabel(spec.title, {.role = TextRole::titleLarge})) {
    auto *column = new QVBoxLayout(this);
    column->setSpacing(Space::s);
    auto *row = new QHBoxLayout;
    row->setSpacing(Space::m);
    column->addLayout(row);
    if (spec.icon) row->addWidget(new IconLabel(*spec.icon, {.color = AppColors::subtleText, .size = 22}));
    row->addWidget(title, 1);
    if (!spec.subtitle.isEmpty()) column->addWidget(new TextLabel(spec.subtitle, {.color = AppColors::subtleText}));
    if (!spec.closable) return;
    auto *close =
        new IconButton(AppIcon::close, spec.closeToolTip, {.iconSize = 20, .minimumHeight = ButtonHeight::row});
    row->addWidget(close);
    connect(close, &Button::clicked, this, &EditorHeading::closeRequested);
}

void EditorHeading::setTitle(const QString &text) { title->setText(text); }

#include "moc_editor_heading.cpp"
