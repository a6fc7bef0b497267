#pragma once
// Something that was chosen or found, in a small round box: a city, an artist, a file.
//     auto *chip = new ChoiceChip("Leeds");
//     chip->addBehind(new RemoveButton("Remove Leeds", [this] { remove("Leeds"); }));
#include "core/widgets/button.h"
#include "core/widgets/card.h"

class QHBoxLayout;
class TextLabel;

class ChoiceChip : public Card {
public:
    explicit ChoiceChip(const QString &text, const QString &toolTip = {});
    void setHighlighted(bool on);
    void addBefore(QWidget *widget); // the text
    void addBehind(QWidget *widget);

private:
    TextLabel *const label;
    QHBoxLayout *const row;
};

class RemoveButton : public IconButton {
public:
    RemoveButton(const QString &name, std::function<void()> remove);
};
