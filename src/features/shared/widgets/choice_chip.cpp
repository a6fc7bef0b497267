#include "features/shared/widgets/choice_chip.h"

#include "core/widgets/text_label.h"
#include "core/widgets/tool_tip.h"

#include <QBoxLayout>

namespace {

constexpr int chipRadius = 17;

QColor highlight() { return withOpacity(AppTheme::current().primary, 0.10); }

CardLook chipLook(bool isHighlighted) {
    if (!isHighlighted)
        return {.background = AppColors::elevatedCardBackground, .border = &AppTheme::divider, .radius = chipRadius};
    return {.background = highlight, .border = &AppTheme::primary, .radius = chipRadius};
}

TextLook chipText(bool isHighlighted) {
    return {.color = isHighlighted ? ThemeColor(&AppTheme::selectedTab) : ThemeColor(&AppTheme::text),
            .weight = 500,
            .maxLines = 1};
}

} // namespace

ChoiceChip::ChoiceChip(const QString &text, const QString &toolTip)
    : Card(chipLook(false)), label(new TextLabel(text, chipText(false))), row(new QHBoxLayout(this)) {
    row->setContentsMargins(Space::m, 0, Space::m, 0);
    row->setSpacing(Space::s);
    row->addWidget(label);
    setMinimumHeight(2 * chipRadius);
    if (!toolTip.isEmpty()) setPlainToolTip(this, toolTip);
}

void ChoiceChip::setHighlighted(bool on) {
    setLook(chipLook(on));
    label->setLook(chipText(on));
}

void ChoiceChip::addBefore(QWidget *widget) { row->insertWidget(row->indexOf(label), widget); }
void ChoiceChip::addBehind(QWidget *widget) { row->addWidget(widget); }

RemoveButton::RemoveButton(const QString &name, std::function<void()> remove)
    : IconButton(AppIcon::close, name, {.foreground = &AppTheme::hint, .minimumHeight = ButtonHeight::inText}) {
    connect(this, &Button::clicked, this, std::move(remove));
}
