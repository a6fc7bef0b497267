#pragma once
// Small controls in one row that scrolls sideways when they don't fit. The Tab key stops at the row once; from there
// the arrow keys go on. A click on a control leaves the focus where it is.
#include "core/theme/app_theme.h"

#include <QScrollArea>

class QAbstractButton;
class QHBoxLayout;

class ScrollRow : public QScrollArea {
public:
    explicit ScrollRow(ThemeColor ground = &AppTheme::card, QWidget *parent = nullptr);
    void add(QWidget *control);
    void addDivider();
    void addView(QWidget *view, int stretch = 0); // one that is only looked at
    void setSpacing(int pixels);

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;

protected:
    bool eventFilter(QObject *object, QEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;

private:
    QList<QWidget *> controls;
    QHBoxLayout *row;
    QAbstractButton *back, *on; // cover the ends behind which more controls are

    void chooseTabStop();
    void moveFocus(QWidget *from, int step);
    void showEnds();
};
