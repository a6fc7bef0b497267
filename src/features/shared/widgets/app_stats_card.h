#pragma once
#include "core/widgets/card.h"

class TextLabel;

// One figure with its caption.
class AppStatsCard : public Card {
    Q_OBJECT
public:
    AppStatsCard(const QString &value, const QString &caption, QWidget *parent = nullptr);
    void setValue(const QString &value);

private:
    TextLabel *value;
};
