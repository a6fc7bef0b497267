#pragma once
// What the venue list says when it shows less than the user may expect, and what can be done about it.
#include "core/widgets/card.h"

class Button;
class TextLabel;

// One line in red; what can be done stands beside it, or below in a narrow window.
class VenueListWarning : public Card {
public:
    VenueListWarning(const QString &message, Button *action);
    void setText(const QString &message);

private:
    TextLabel *const text;
};

// In place of the venues.
struct VenueListGap {
    QString title, text;
    Button *action = nullptr;
};
QWidget *makeVenueListGap(const VenueListGap &gap);
