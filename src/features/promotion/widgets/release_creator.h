#pragma once
// Where the user says what a press release is to be about.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "core/widgets/card.h"
#include "features/promotion/providers/release_draft.h"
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
    ReleaseOrder order() const;
    void edit(const std::function<void(ReleaseOrder &)> &edit);

    Scope &scope;
    const QString tourId;
    const std::function<void()> close;
    CustomDropdown<QString> *shows;
};
