#pragma once
// A picture that fits its place, and is zoomed with the wheel or "+", "-" and "0", and dragged.
#include <QGraphicsView>

class PictureView : public QGraphicsView {
public:
    explicit PictureView(const QImage &picture, QWidget *parent = nullptr);
    QSize sizeHint() const override { return {1000, 1000}; }

protected:
    void wheelEvent(QWheelEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    void fit();
    void zoom(double factor);
    double scaleNow() const { return transform().m11(); }
    double scaleToFit() const;

    bool isFitted = true;
};
