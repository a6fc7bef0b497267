#pragma once
// One of several choices of which one holds. A click anywhere on it chooses it; the group tells which one is chosen.
#include "core/widgets/card.h"

class QButtonGroup;

class ChoiceCard : public Card {
public:
    ChoiceCard(QButtonGroup &group, int id, const QString &text, const QString &detail = {});
};
