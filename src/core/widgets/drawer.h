#pragma once
// Keeps a panel out of sight until it is opened at the left edge of its page, over what is there. A click beside the
// panel or Escape closes it.
#include <QPointer>
#include <QVariantAnimation>
#include <QWidget>

class Drawer : public QWidget {
public:
    explicit Drawer(QWidget *page);
    void hold(QWidget *panel); // until it is put elsewhere; it decides on its width
    void open();
    void close();

protected:
    bool eventFilter(QObject *object, QEvent *event) override;
    bool focusNextPrevChild(bool next) override;
    void keyPressEvent(QKeyEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    void place();
    bool isOpening() const { return slide.direction() == QAbstractAnimation::Forward; }

    QPointer<QWidget> panel, focusBefore;
    QVariantAnimation slide; // 0 out of sight, 1 in its place
};
