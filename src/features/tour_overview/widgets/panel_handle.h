#pragma once
// Below a panel: is dragged to make it higher or lower, or moved with the arrow keys. Near the window's edges the page
// scrolls along.
#include "core/state/scope.h"

#include <QTimer>
#include <QWidget>

using PanelHeight = StateProvider<std::optional<double>>;

class PanelHandle : public QWidget {
public:
    PanelHandle(Scope &scope, const PanelHeight &height, const QWidget *panel, const QString &name);
    static constexpr double leastHeight = 200;

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    void grow(double pixels);
    void scrollAlong();

    Scope &scope;
    const PanelHeight &chosen; // none until the user has moved it
    const QWidget *const panel;
    std::optional<double> pointer; // where it was, while dragged
    QTimer scrolling;
    int direction = 0;
};
