#pragma once
#include <QWidget>

// The application's sign and beside it its name.
class WordMark : public QWidget {
public:
    explicit WordMark(QWidget *parent = nullptr);
    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;

protected:
    void paintEvent(QPaintEvent *event) override;
};
