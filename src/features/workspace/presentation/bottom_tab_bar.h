#pragma once
// The tabs of the open tour at the lower edge of a narrow window.
#include "features/tours/domain/tour_rights.h"

#include <QWidget>

class Scope;

class BottomTabBar : public QWidget {
public:
    BottomTabBar(Scope &scope, const QString &tourId, QWidget *parent = nullptr);
    static int heightOfTabs();

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    void setTabs(const ShownTabs &tabs);
    void refresh();

    Scope &scope;
    QList<class BottomTab *> buttons;
};
