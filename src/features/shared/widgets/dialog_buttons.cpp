#include "features/shared/widgets/dialog_buttons.h"

#include "core/widgets/button.h"
#include "core/widgets/wrap_layout.h"

QLayout *dialogButtons(const QList<QWidget *> &buttons) {
    auto *row = new WrapLayout(nullptr, {Space::m, Space::m}, Qt::AlignRight);
    for (QWidget *each : buttons) {
        row->addWidget(each);
        each->setMinimumWidth(1); // a long text is cut in a narrow window, not the button
        auto *button = qobject_cast<Button *>(each);
        if (!button || button->look().minimumHeight) continue;
        ButtonLook look = button->look();
        look.minimumHeight = ButtonHeight::bar;
        look.padding.reset();
        button->setLook(look);
    }
    return row;
}
