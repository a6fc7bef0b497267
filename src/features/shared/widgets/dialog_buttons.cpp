#include "features/shared/widgets/dialog_buttons.h"

#include "core/widgets/button.h"

#include <QBoxLayout>

QLayout *dialogButtons(const QList<QWidget *> &buttons) {
    auto *row = new QHBoxLayout;
    row->setSpacing(Space::m);
    row->addStretch();
    for (QWidget *each : buttons) {
        row->addWidget(each);
        each->setMinimumWidth(1); // large texts are cut in a narrow window, not the buttons
        auto *button = qobject_cast<Button *>(each);
        if (!button || button->look().minimumHeight) continue;
        ButtonLook look = button->look();
        look.minimumHeight = ButtonHeight::bar;
        look.padding.reset();
        button->setLook(look);
    }
    return row;
}
