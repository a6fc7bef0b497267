#pragma once
// The tours of the list of all tours. A click or Enter asks to open one.
#include "core/state/scope.h"
#include "features/tour_overview/widgets/tour_card_painter.h"
#include "features/tours/domain/tour_listing.h"

#include <QListView>

class TourListModel;

class TourCardsView : public QListView {
    Q_OBJECT
public:
    explicit TourCardsView(Scope &scope, QWidget *parent = nullptr);

Q_SIGNALS:
    void opened(const Shared<Tour> &tour);

protected:
    bool viewportEvent(QEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override { mousePressEvent(event); }
    void keyPressEvent(QKeyEvent *event) override;
    void focusInEvent(QFocusEvent *event) override;

private:
    class Delegate;
    TourCardLook lookOf(const QModelIndex &index) const;
    void hover(const QModelIndex &index);

    Scope &scope;
    TourListModel *const tours;
    QPersistentModelIndex hovered, pressed;
    bool byKeyboard = false;
};
