#pragma once
#include <QWidget>

class Scope;

// The edge of the sidebar, by which it is made wider or narrower.
class SidebarHandle : public QWidget {
public:
    explicit SidebarHandle(Scope &scope, QWidget *parent = nullptr);

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void hideEvent(QHideEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    Scope &scope;
    double grip = 0; // where it was taken hold of
};
