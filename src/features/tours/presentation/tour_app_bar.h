#pragma once
#include <QWidget>

#include <functional>

class Scope;

// What stands above an open tour: its name and what can be done with it, and in a wide window its tabs.
class TourAppBar : public QWidget {
public:
    TourAppBar(Scope &scope, const QString &tourId, std::function<void()> openSidebar, QWidget *parent = nullptr);

    // Its wide form keeps no window from becoming narrow.
    QSize minimumSizeHint() const override { return {0, QWidget::minimumSizeHint().height()}; }
};
