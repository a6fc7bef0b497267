#pragma once
// A line of one pixel between parts of a page.
#include "core/theme/app_colors.h"
#include "core/theme/app_theme.h"

#include <QWidget>

class Divider : public QWidget {
    Q_OBJECT
public:
    explicit Divider(Qt::Orientation orientation = Qt::Horizontal, ThemeColor color = AppColors::divider,
                     QWidget *parent = nullptr);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    ThemeColor color;
};
