#pragma once
// The number of a day and a grip, by which it is dragged to another place: at once with the pointer, or with the space
// bar and the arrow keys.
#include <QWidget>

#include <functional>

class DayHandle : public QWidget {
public:
    explicit DayHandle(QWidget *parent = nullptr);
    void setDay(qint64 day);
    QSize sizeHint() const override;

    std::function<void(QPoint pointer)> grabbed; // on the screen
    std::function<void()> pickedUp;              // by keyboard

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    qint64 day = 0;
    std::optional<QPoint> pressedAt;
};
