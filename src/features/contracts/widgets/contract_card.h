#pragma once
// One contract of a tour with what can be done with it. It follows the tour by itself.
#include "core/async/task.h"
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
    using Action = Task<> (*)(Scope &scope, QWidget *screen, QString tourId, PaperKey contract);
    QLayout *makeHeader();
    QLayout *makeButtons();
    Button *makeButton(const QString &text, AppIcon icon, Action action, std::optional<ThemeColor> color = {});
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
