#pragma once
// One of several options, of which the chosen one glows. Whoever made it tells it whether it is chosen.
#include "core/theme/icons.h"
#include "features/shared/widgets/app_tap_area.h"

#include <QVariantAnimation>

class Card;
class RoundMark;
class TextLabel;

struct SelectionCardSpec {
    QString title;
    QString subtitle;
    AppIcon icon;
    bool compact = false;
};

class SelectionCard : public AppTapArea {
public:
    explicit SelectionCard(SelectionCardSpec spec, QWidget *parent = nullptr);
    void setSelected(bool on);

protected:
    void nextCheckState() override {} // a click only asks
    void changeEvent(QEvent *event) override;
    void enterEvent(QEnterEvent *event) override;
    void leaveEvent(QEvent *event) override;

private:
    SelectionCard(SelectionCardSpec spec, Card *face, QWidget *parent);
    void refresh();

    Card *face;
    TextLabel *title;
    RoundMark *badge, *mark;
    const bool compact;
    QVariantAnimation glow; // from 0 to 1
};
