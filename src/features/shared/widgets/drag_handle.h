#pragma once
// A grip by which a row is dragged to another place: at once with the pointer, or with the space bar and the arrow keys.
// RowDrag carries it.
#include <QWidget>

#include <functional>

class DragHandle : public QWidget {
public:
    explicit DragHandle(const QString &toolTip, QWidget *parent = nullptr);
    QSize sizeHint() const override;

    std::function<void(QPoint pointer)> grabbed; // on the screen
    std::function<void()> pickedUp;              // by keyboard

protected:
    static constexpr int grip = 20;
    bool showsFocus() const;
    void paintGrip(QPainter &painter) const; // at the left
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    std::optional<QPoint> pressedAt;
};
