#pragma once
// One contract of a tour with what can be done with it. It follows the tour by itself.
#include "core/state/scope.h"
#include "core/widgets/card.h"
#include "features/papers/domain/tour_papers.h"

class Button;
class PaperStatusChip;
class TextLabel;

class ContractCard : public Card {
public:
    ContractCard(Scope &scope, QString tourId, PaperKey contract);

private:
    QLayout *makeHeader();
    QLayout *makeButtons();
    void showTour(const Tour &tour);
    void arrange();

    Scope &scope;
    const QString tourId;
    const PaperKey key;
    Shared<SavedDocument> contract;
    bool isReachable = false;
    TextLabel *name, *origin;
    PaperStatusChip *status;
    Button *edit, *sign, *mail, *trash;
};
