#pragma once
#include <QTabBar>

class Scope;

// The tabs of the open tour in a wide window.
class TourTabs : public QTabBar {
public:
    TourTabs(Scope &scope, const QString &tourId, QWidget *parent = nullptr);

protected:
    QSize tabSizeHint(int index) const override;
    void paintEvent(QPaintEvent *event) override;
};
