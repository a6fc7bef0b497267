#include "features/shared/widgets/switch_row.h"

#include "core/theme/app_colors.h"
#include "core/theme/measures.h"
#include "core/widgets/column.h"
#include "core/widgets/text_label.h"
#include "core/widgets/toggle.h"
#include "features/shared/widgets/app_tap_area.h"
#include "features/shared/widgets/icon_badge.h"

SwitchRow::SwitchRow(const SwitchRowSpec &spec, QWidget *parent)
    : QWidget(parent),
      toggle(new Toggle(spec.title)),
      title(new TextLabel({}, {.weight = 600})),
      description(new TextLabel({}, {.role = TextRole::bodySmall, .color = AppColors::subtleText})) {
    auto *texts = new QVBoxLayout;
    texts->setSpacing(2);
    texts->addWidget(title);
    texts->addWidget(description);

    auto *content = new QWidget;
    auto *row = new QHBoxLayout(content);
    row->setContentsMargins(0, Space::s, 0, Space::s);
    row->setSpacing(Space::m);
    if (spec.icon) row->addWidget(iconBadge(*spec.icon));
    row->addLayout(texts, 1);
    row->addWidget(toggle);
    const QColor none = Qt::transparent; // it reaches to the edges of its page's texts
    auto *area = new AppTapArea(content, {.hoverColor = none, .highlightColor = none, .reachedByKeyboard = false});
    columnIn(this)->addWidget(area);
    setTexts(spec.title, spec.description);
    setFocusProxy(toggle);

    connect(area, &AppTapArea::clicked, toggle, &Toggle::click);
    connect(toggle, &Toggle::clicked, this, [this](bool on) {
        toggle->setChecked(!on);
        Q_EMIT wanted(on);
    });
}

bool SwitchRow::isChecked() const { return toggle->isChecked(); }
void SwitchRow::setChecked(bool on) { toggle->setChecked(on); }

void SwitchRow::setTexts(const QString &name, const QString &meaning) {
    title->setText(name);
    description->setText(meaning);
    description->setVisible(!meaning.isEmpty());
    toggle->setAccessibleName(name);
    toggle->setAccessibleDescription(meaning);
}

#include "moc_switch_row.cpp"
