#pragma once
#include "core/theme/icons.h"

#include <QWidget>

#include <optional>

// An icon on a round ground.
class RoundMark : public QWidget {
public:
    struct Look {
        ThemeColor fill;
        ThemeColor iconColor;
        ThemeColor border = QColor(Qt::transparent);
    };
    RoundMark(std::optional<AppIcon> icon, int side, Look look, QWidget *parent = nullptr);
    void setLook(Look look);
    QSize sizeHint() const override { return {scaled(side), scaled(side)}; }

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    const std::optional<AppIcon> icon;
    const int side;
    Look look;
};
