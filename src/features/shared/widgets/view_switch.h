#pragma once
// In which form something is shown, such as a list or a map: icons in one box, the chosen one tinted.
#include "core/widgets/card.h"

#include <functional>

class Button;

class ViewSwitch : public Card {
public:
    struct View {
        AppIcon icon;
        QString name; // its tooltip
    };
    ViewSwitch(const QList<View> &views, std::function<void(int view)> onChosen, QWidget *parent = nullptr);
    void choose(int view); // tells nobody

private:
    QList<Button *> buttons;
};
