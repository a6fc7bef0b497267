#pragma once
// A sheet on which the user signs with mouse, pen or finger.
#include <QImage>
#include <QPolygonF>
#include <QWidget>

class SignaturePad : public QWidget {
    Q_OBJECT
public:
    explicit SignaturePad(QWidget *parent = nullptr);
    bool isEmpty() const { return strokes.isEmpty(); }
    void clear();
    QImage picture() const; // the strokes alone, on transparent ground

Q_SIGNALS:
    void changed();

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    QList<QPolygonF> strokes;
};
