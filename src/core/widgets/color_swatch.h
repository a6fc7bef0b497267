#pragma once
// A round sample of a colour. Of those in one row one is chosen; the arrow keys go from one to the next.
#include "core/theme/icons.h"

#include <QAbstractButton>

#include <optional>

class ColorSwatch : public QAbstractButton {
public:
    ColorSwatch(QColor color, const QString &name, std::optional<AppIcon> mark = {}, QWidget *parent = nullptr);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    const QColor color;
    const std::optional<AppIcon> mark;
};
