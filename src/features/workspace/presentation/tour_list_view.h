#pragma once
// The tours that pass the sidebar's filters. A click or Enter opens one, its menu edits and deletes it.
#include "features/workspace/presentation/tour_tile.h"

#include <QListView>

#include <functional>

class Scope;
class TourListModel;

class TourListView : public QListView {
public:
    TourListView(Scope &scope, std::function<void()> onOpened, QWidget *parent = nullptr);
    void setCollapsed(bool isCollapsed);

protected:
    bool viewportEvent(QEvent *event) override;
    void scrollContentsBy(int dx, int dy) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override { mousePressEvent(event); }
    void keyPressEvent(QKeyEvent *event) override;
    void focusInEvent(QFocusEvent *event) override;
    void contextMenuEvent(QContextMenuEvent *event) override;

private:
    class Delegate;
    struct Place {
        QPersistentModelIndex row;
        bool isMenu = false;
        bool operator==(const Place &) const = default;
    };

    Place placeAt(const QPoint &position) const;
    void hover(Place place);
    void tellSelected();          // to a screen reader; the tiles show it by themselves
    QModelIndex selected() const; // invalid when the filters hide it
    TourTile tileOf(const QModelIndex &index) const;
    QString toolTipAt(const Place &place) const;
    void open(const QModelIndex &index);
    void openMenu(const QModelIndex &index, const QPoint &position);

    Scope &scope;
    const std::function<void()> onOpened;
    TourListModel *const tours;
    Place hovered, pressed;
    bool isCollapsed = false, byKeyboard = false;
};
