#pragma once
// A round button that floats in the lower right corner of its page, and slides in and out.
#include "core/widgets/button.h"

#include <QVariantAnimation>

class FloatingButton : public IconButton {
    Q_OBJECT
public:
    FloatingButton(AppIcon icon, const QString &toolTip, QWidget *page);
    ~FloatingButton() override;
    void setDistance(int pixels, int below = 0); // to the edges of the page, and to what lies at the lower one
    void setShown(bool shown);
    void setVisible(bool visible) override;

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    void place();
    void comeLast();

    QWidget *const shadow;
    int distance = 24, below = 0;
    QVariantAnimation slide; // 0 beside the page, 1 in its place
};
