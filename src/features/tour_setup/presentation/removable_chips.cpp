#include "features/tour_setup/presentation/removable_chips.h"

#include "core/theme/app_colors.h"
#include "core/widgets/button.h"
#include "core/widgets/tool_tip.h"
#include "core/widgets/wrap_layout.h"

RemovableChips::RemovableChips(std::function<void(const QString &entry)> remove, Label label)
    : remove(std::move(remove)), label(std::move(label)) {
    new WrapLayout(this);
    hide();
}

void RemovableChips::setEntries(const QStringList &entries) {
    for (const QString &entry : chips.keys()) {
        if (entries.contains(entry)) continue;
        Button *chip = chips.take(entry);
        chip->hide();
        chip->deleteLater(); // it may have been pressed just now
    }
    for (const QString &entry : entries) {
        if (chips.contains(entry)) continue;
        chips.insert(entry, makeChip(entry));
        layout()->addWidget(chips[entry]);
    }
    setVisible(!entries.isEmpty());
}

Button *RemovableChips::makeChip(const QString &entry) {
    auto *chip = new Button(label(entry).replace('&', "&&"), {.kind = ButtonKind::outlined,
                                                              .trailingIcon = AppIcon::close,
                                                              .background = AppColors::elevatedCardBackground,
                                                              .padding = QSize(12, 6),
                                                              .radius = 17,
                                                              .weight = 500,
                                                              .iconSize = 16,
                                                              .minimumHeight = 34});
    nameControl(chip, "Remove " + entry);
    connect(chip, &Button::clicked, this, [this, entry] {
        focusPreviousChild(); // this one goes
        remove(entry);
    });
    return chip;
}
