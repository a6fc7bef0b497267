#pragma once
// A text that can be selected. It is as high as it takes, and scrolls with its page.
#include "core/widgets/dragged_text.h"

#include <QHash>
#include <QTextBrowser>

class PageText : public DraggedText<QTextBrowser> {
public:
    explicit PageText(QWidget *parent = nullptr);
    QSize minimumSizeHint() const override { return {24, 0}; }
    bool hasHeightForWidth() const override { return true; }
    int heightForWidth(int width) const override;

protected:
    void forgetHeights(); // the text has changed
    void keyPressEvent(QKeyEvent *event) override;
    void wheelEvent(QWheelEvent *event) override { event->ignore(); }
    void resizeEvent(QResizeEvent *) override {} // it is laid out when it is painted
    void paintEvent(QPaintEvent *event) override;

private:
    void layOut(int width) const;
    mutable QHash<int, int> heights; // by width
};
