#pragma once
// Stands in the place of a list that shows nothing: what is the case, what can be done about it, and the button for that.
//     absence->tell(AppIcon::search, "No matching documents found", "Try adjusting your search.");
#include "core/widgets/card.h"

#include <functional>

class Button;
class IconLabel;
class TextLabel;

class EmptyState : public Card {
public:
    EmptyState();
    void tell(AppIcon sign, const QString &what, const QString &advice, const QString &action = {},
              std::function<void()> act = {});

    void fillPage(); // to the lower edge of its window, when nothing stands below it

private:
    TextLabel *const title, *const text;
    Button *const button;
    IconLabel *const icon;
    std::function<void()> onClick;
};
