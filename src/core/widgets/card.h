#pragma once
// A box that lies on the page. What it lies on paints its shadow, so leave room around it.
#include "core/theme/app_colors.h"
#include "core/theme/app_styles.h"
#include "core/theme/app_theme.h"
#include "core/theme/measures.h"

#include <QPointer>
#include <QWidget>

#include <optional>

struct CardLook {
    ThemeColor background = AppColors::cardBackground;
    std::optional<ThemeColor> border = AppColors::divider;
    double borderWidth = 1;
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
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    void castShadow();
    QWidget *findGround();

    CardLook style;
    QPointer<QWidget> ground; // paints the shadow
    QRect shaded;             // where it last did
};
