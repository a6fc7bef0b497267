#pragma once
// Turns while something is on its way.
#include "core/theme/app_theme.h"

#include <QWidget>

class Spinner : public QWidget {
    Q_OBJECT
public:
    explicit Spinner(int side = 24, ThemeColor color = &AppTheme::primary, QWidget *parent = nullptr);
    QSize sizeHint() const override { return {scaled(side), scaled(side)}; }

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    int side;
    ThemeColor color;
};
