#pragma once
// A list or table whose rows are painted, with what can be pressed in them. What lies under the pointer is marked, also
// while the rows scroll; a click and Enter press it.
//     class TourCardsView : public PaintedRows<QListView> { void press(const RowPlace &place) override; ... };
#include "core/widgets/tool_tip.h"

#include <QAbstractItemView>
#include <QHelpEvent>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QPersistentModelIndex>

struct RowPlace {
    QPersistentModelIndex index;
    bool isControl = false; // something in the row, not the row around it
    bool operator==(const RowPlace &) const = default;
};

template<class View> class PaintedRows : public View {
public:
    using View::currentIndex, View::hasFocus, View::indexAt, View::viewport, View::visualRect;

    explicit PaintedRows(QWidget *parent) : View(parent) {
        this->setSelectionMode(View::NoSelection);
        this->setVerticalScrollMode(View::ScrollPerPixel);
        this->setMouseTracking(true);
    }

protected:
    virtual RowPlace placeAt(const QPoint &position) const { return {indexAt(position)}; }
    virtual QString toolTipAt(const RowPlace &place) const = 0;
    virtual QModelIndex firstReached() const = 0; // by the Tab key
    virtual void press(const RowPlace &place) = 0;
    virtual void pressByKey(const QModelIndex &index) { press({index}); }
    virtual bool canPress() const { return true; }

    const RowPlace &hovered() const { return below; }
    bool isReached(const QModelIndex &index) const { return byKeyboard && hasFocus() && currentIndex() == index; }

    bool viewportEvent(QEvent *event) override {
        if (event->type() == QEvent::Leave) hover({});
        if (event->type() != QEvent::ToolTip) return View::viewportEvent(event);
        const auto &help = static_cast<QHelpEvent &>(*event);
        const RowPlace place = placeAt(help.pos());
        showToolTip(help, place.index.isValid() ? toolTipAt(place) : QString(), viewport(), visualRect(place.index));
        return true;
    }
    void scrollContentsBy(int dx, int dy) override {
        View::scrollContentsBy(dx, dy);
        if (below.index.isValid()) hover(placeAt(viewport()->mapFromGlobal(QCursor::pos())));
    }
    void mousePressEvent(QMouseEvent *event) override {
        byKeyboard = false;
        pressed = event->button() == Qt::LeftButton ? placeAt(event->pos()) : RowPlace();
        this->setCurrentIndex(indexAt(event->pos()));
        viewport()->update();
    }
    void mouseDoubleClickEvent(QMouseEvent *event) override { mousePressEvent(event); }
    void mouseMoveEvent(QMouseEvent *event) override { hover(placeAt(event->pos())); }
    void mouseReleaseEvent(QMouseEvent *event) override {
        const RowPlace place = std::exchange(pressed, {});
        if (place.index.isValid() && place == placeAt(event->pos())) press(place);
    }
    void keyPressEvent(QKeyEvent *event) override {
        byKeyboard = true;
        const bool isEnter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
        if (isEnter && currentIndex().isValid()) return pressByKey(currentIndex());
        View::keyPressEvent(event);
        viewport()->update();
    }
    void focusInEvent(QFocusEvent *event) override {
        byKeyboard = event->reason() == Qt::TabFocusReason || event->reason() == Qt::BacktabFocusReason;
        if (byKeyboard) this->setCurrentIndex(firstReached());
        View::focusInEvent(event);
    }

private:
    void hover(RowPlace place) {
        if (place == below) return;
        viewport()->setCursor(place.index.isValid() && canPress() ? Qt::PointingHandCursor : Qt::ArrowCursor);
        below = std::move(place);
        viewport()->update();
    }

    RowPlace below, pressed;
    bool byKeyboard = false;
};
