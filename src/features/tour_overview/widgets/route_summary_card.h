#pragma once
// Length, fuel and ends of a tour, in a corner of its map. A click on its head folds it to an icon.
#include "core/state/scope.h"
#include "core/widgets/card.h"
#include "features/tour_overview/domain/route_summary.h"

#include <QVariantAnimation>

class TextLabel;

class RouteSummaryCard : public Card {
    Q_OBJECT
public:
    RouteSummaryCard(Scope &scope, const QString &tourId);
    void setSummary(const RouteSummary &summary);
    void setWidest(int width);
    bool isFolded() const { return folded; }

Q_SIGNALS:
    void foldedChanged();

private:
    QWidget *makeHead();
    QWidget *makeFuelNote(Scope &scope, const QString &tourId);
    void fit(bool atOnce);

    QList<TextLabel *> values; // in the order of a RouteSummary
    QWidget *title, *rows;
    QVariantAnimation unfolding;
    int widest = 320;
    bool folded = false;
};
