#include "features/shared/widgets/view_switch.h"

#include "core/widgets/button.h"

#include <QBoxLayout>

namespace {

QColor chosenTint() { return withOpacity(AppTheme::current().primary, 0.15); }

ButtonLook lookOf(bool isChosen) {
    return {.background = isChosen ? ThemeColor(chosenTint) : ThemeColor(QColor(Qt::transparent)),
            .foreground = isChosen ? &AppTheme::selectedTab : &AppTheme::hint,
            .padding = QSize(10, 6),
            .radius = Radius::medium - 1,
            .iconSize = 16,
            .minimumHeight = ButtonHeight::row - 2}; // within the border of the box
}

} // namespace

ViewSwitch::ViewSwitch(const QList<View> &views, std::function<void(int view)> onChosen, QWidget *parent)
    : Card({.radius = Radius::medium}, parent) {
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(1, 1, 1, 1);
    for (const View &view : views) {
        auto *button = new IconButton(view.icon, view.name);
        button->setCheckable(true);
        connect(button, &Button::clicked, this, [this, onChosen, place = int(buttons.size())] {
            choose(place);
            onChosen(place);
        });
        buttons << button;
        row->addWidget(button);
    }
    choose(0);
}

void ViewSwitch::choose(int view) {
    for (int place = 0; place < buttons.size(); ++place) {
        ButtonLook look = lookOf(place == view);
        look.kind = ButtonKind::icon;
        look.icon = buttons[place]->look().icon;
        buttons[place]->setLook(look);
        buttons[place]->setChecked(place == view);
    }
}
