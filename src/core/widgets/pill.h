#pragma once
// A word or a number in a small round box, such as a status or a count.
#include "core/theme/app_colors.h"
#include "core/theme/icons.h"
#include "core/theme/state_look.h"

#include <QLabel>

#include <optional>

struct PillLook {
    std::optional<AppIcon> icon = {};
    ThemeColor color = subtleInk;
    ThemeColor background = AppColors::elevatedCardBackground;
    std::optional<ThemeColor> dot = {}; // in front of the text
    std::optional<ThemeColor> border = {};
    double letterSpacing = 0;
};

class Pill : public QLabel {
public:
    explicit Pill(const QString &text = {}, PillLook look = {}, QWidget *parent = nullptr);
    void setLook(PillLook look);
    QSize sizeHint() const override;
    QSize minimumSizeHint() const override { return sizeHint(); }

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    TextStyle style() const;
    double markWidth() const; // with the distance to the text

    PillLook look;
};
