#pragma once
// One media outlet of a tour's campaign: whom one writes to there, and whether that was done. It follows the tour by
// itself. A click tells what the outlet is.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "core/widgets/card.h"
#include "features/promotion/domain/media_outlets.h"

class AppTapArea;
class Button;
class IconButton;
class TextLabel;

class OutletCard : public Card {
public:
    OutletCard(Scope &scope, QString tourId, OutletKey outlet);

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    QWidget *makeFace();
    QLayout *makeActions();
    void showOutlet(const MediaOutlet &outlet);
    void arrange();
    void openMenu();

    Scope &scope;
    const QString tourId;
    const OutletKey key;
    bool isReachable = false, hasContact = false, isContacted = false;
    TextLabel *coverage, *contact;
    Button *status;
    IconButton *mail, *edit, *trash, *menu;
};
