#pragma once
// The tours that pass the sidebar's filters. A click or Enter opens one, its menu edits and deletes it.
#include "core/widgets/painted_rows.h"
#include "features/workspace/presentation/tour_tile.h"

#include <QListView>

#include <functional>

class Scope;
class TourListModel;

class TourListView : public PaintedRows<QListView> {
public:
    TourListView(Scope &scope, std::function<void()> onOpened, QWidget *parent = nullptr);
    void setCollapsed(bool isCollapsed);

protected:
    RowPlace placeAt(const QPoint &position) const override; // its menu is a control
    QString toolTipAt(const RowPlace &place) const override;
    QModelIndex firstReached() const override;
    void press(const RowPlace &place) override;
    void contextMenuEvent(QContextMenuEvent *event) override;

private:
    class Delegate;
    void tellSelected();          // to a screen reader; the tiles show it by themselves
    QModelIndex selected() const; // invalid when the filters hide it
    TourTile tileOf(const QModelIndex &index) const;
    void open(const QModelIndex &index);
    void openMenu(const QModelIndex &index, const QPoint &position);

    Scope &scope;
    const std::function<void()> onOpened;
    TourListModel *const tours;
    bool isCollapsed = false;
};
