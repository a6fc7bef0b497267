#pragma once
// One press release of a tour. It opens on what can be done with it; its page remembers whether it is open.
#include "core/state/scope.h"
#include "core/widgets/card.h"
#include "features/papers/domain/tour_papers.h"

class AppTapArea;
class IconLabel;

class ReleaseCard : public Card {
public:
    ReleaseCard(Scope &scope, const QString &tourId, const SavedPressRelease &release);

protected:
    bool event(QEvent *event) override;

private:
    QWidget *makeFace(const SavedPressRelease &release);
    void open(bool on);

    const QString storageKey;
    IconLabel *const chevron;
    QWidget *const body;
    AppTapArea *face;
};
