#pragma once
// A round button that floats in the lower right corner of its page, and slides in and out.
#include "core/widgets/button.h"

#include <QVariantAnimation>

class FloatingButton : public IconButton {
    Q_OBJECT
public:
    FloatingButton(AppIcon icon, const QString &toolTip, QWidget *page);
    void setDistance(int pixels); // to the edges of the page
    void setShown(bool shown);
    void setVisible(bool visible) override;

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    void place();

    QWidget *const shadow;
    int distance = 24;
    QVariantAnimation slide; // 0 beside the page, 1 in its place
};
