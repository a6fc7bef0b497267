#pragma once
// A box that lies on the page. Its parent paints its shadow, so leave room around it.
#include "core/theme/app_colors.h"
#include "core/theme/app_styles.h"
#include "core/theme/app_theme.h"
#include "core/theme/measures.h"

#include <QWidget>

#include <optional>

struct CardLook {
    ThemeColor background = AppColors::cardBackground;
    std::optional<ThemeColor> border = AppColors::divider;
    int radius = Radius::card;
    QList<BoxShadow> shadows = {};
};

class Card : public QWidget {
    Q_OBJECT
public:
    explicit Card(CardLook look = {}, QWidget *parent = nullptr);

    const CardLook &look() const { return style; }
    void setLook(CardLook look);

protected:
    void paintEvent(QPaintEvent *event) override;
    bool event(QEvent *event) override;

private:
    void castShadow();

    CardLook style;
    QRect shaded; // where the parent last had to paint its shadow
};
