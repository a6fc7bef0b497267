#include "features/promotion/widgets/choice_card.h"

#include "core/widgets/column.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/app_tap_area.h"

#include <QButtonGroup>
#include <QRadioButton>

namespace {

QColor primaryTint() { return withOpacity(AppTheme::current().primary, 0.08); }

const CardLook open{.radius = Radius::control},
    chosen{.background = primaryTint, .border = &AppTheme::primary, .borderWidth = 1.5, .radius = Radius::control};

} // namespace

ChoiceCard::ChoiceCard(QButtonGroup &group, int id, const QString &text, const QString &detail) : Card(open) {
    auto *mark = new QRadioButton;
    mark->setAccessibleName(text);
    mark->setAccessibleDescription(detail);
    auto *content = new QWidget;
    auto *row = rowIn(content, Space::m);
    row->setContentsMargins(Space::m, Space::m, Space::m, Space::m);
    row->addWidget(mark);
    auto *texts = new QVBoxLayout;
    texts->setSpacing(2);
    texts->addWidget(new TextLabel(text, {.weight = 600, .maxLines = 2}));
    if (!detail.isEmpty())
        texts->addWidget(new TextLabel(detail, {.role = TextRole::bodySmall, .color = AppColors::subtleText}));
    row->addLayout(texts, 1);
    auto *area = new AppTapArea(content, {.borderRadius = Radius::control, .reachedByKeyboard = false});
    columnIn(this)->addWidget(area);
    setFocusProxy(mark);
    connect(area, &AppTapArea::clicked, mark, &QRadioButton::click);
    connect(mark, &QRadioButton::toggled, this, [this](bool isChosen) { setLook(isChosen ? chosen : open); });
    group.addButton(mark, id);
}
