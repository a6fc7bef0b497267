#pragma once
// Makes any content clickable, by pointer and keyboard. Controls inside it keep their own clicks.
#include "core/theme/app_theme.h"

#include <QAbstractButton>

#include <optional>

struct TapAreaLook {
    int borderRadius = 0;
    std::optional<ThemeColor> hoverColor;     // a faint tint when absent
    std::optional<ThemeColor> highlightColor; // while pressed
    Qt::CursorShape cursor = Qt::PointingHandCursor;
    bool reachedByKeyboard = true;
};

class AppTapArea : public QAbstractButton {
    Q_OBJECT
public:
    explicit AppTapArea(QWidget *child, TapAreaLook look = {}, QWidget *parent = nullptr);

    QSize sizeHint() const override;

protected:
    bool event(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    TapAreaLook look;
};
