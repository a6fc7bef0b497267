#pragma once
#include "core/theme/icons.h"

#include <QWidget>

#include <functional>

class Button;
class Scope;

// What stands above an open tour: its name and what can be done with it, and in a wide window its tabs.
class TourAppBar : public QWidget {
public:
    TourAppBar(Scope &scope, const QString &tourId, std::function<void()> openSidebar, QWidget *parent = nullptr);

    // Its wide form keeps no window from becoming narrow.
    QSize minimumSizeHint() const override { return {0, QWidget::minimumSizeHint().height()}; }

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    Button *makeAction(AppIcon icon, const QString &name);
    void fitActions(); // without their names where there is little room

    QList<Button *> actions;
    bool isWide = true;
};
