#pragma once
// The tours of the list of all tours. A click or Enter asks to open one.
#include "core/state/scope.h"
#include "core/widgets/painted_rows.h"
#include "features/tour_overview/widgets/tour_card_painter.h"
#include "features/tours/domain/tour_listing.h"

#include <QListView>

class TourListModel;

class TourCardsView : public PaintedRows<QListView> {
    Q_OBJECT
public:
    explicit TourCardsView(Scope &scope, QWidget *parent = nullptr);

Q_SIGNALS:
    void opened(const Shared<Tour> &tour);

protected:
    QString toolTipAt(const RowPlace &place) const override;
    QModelIndex firstReached() const override;
    void press(const RowPlace &place) override;

private:
    class Delegate;
    TourCardLook lookOf(const QModelIndex &index) const;

    Scope &scope;
    TourListModel *const tours;
};
