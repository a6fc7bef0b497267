#pragma once
// Where the user says what a press release is to be about. What he has chosen and typed stays when it is closed.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "core/widgets/card.h"
#include "features/promotion/domain/release_order.h"
#include "features/shared/widgets/custom_dropdown.h"

class ReleaseCreator : public Card {
public:
    ReleaseCreator(Scope &scope, QString tourId, std::function<void()> close);

private:
    QWidget *makeForm();
    QWidget *makeScopes();
    QWidget *makeContact();
    QLayout *makeButtons();
    void showShows();
    static Task<> generate(Scope &scope, QString tourId, ReleaseOrder order, QPointer<ReleaseCreator> creator);

    Scope &scope;
    const QString tourId;
    const std::function<void()> close;
    ReleaseOrder order;
    CustomDropdown<QString> *shows;
};
