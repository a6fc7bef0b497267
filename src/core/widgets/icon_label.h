#pragma once
// An icon that is only looked at.
#include "core/theme/icons.h"

#include <QWidget>

struct IconLook {
    ThemeColor color = &AppTheme::text;
    int size = 24;
};

class IconLabel : public QWidget {
    Q_OBJECT
public:
    explicit IconLabel(AppIcon icon, IconLook look = {}, QWidget *parent = nullptr);
    void setIcon(AppIcon icon);
    void setColor(ThemeColor color);
    QSize sizeHint() const override { return {scaled(look.size), scaled(look.size)}; }

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    AppIcon icon;
    IconLook look;
};
