#include "core/widgets/color_swatch.h"

#include "core/theme/app_style.h"
#include "core/theme/paint.h"
#include "core/widgets/tool_tip.h"

ColorSwatch::ColorSwatch(QColor color, const QString &name, std::optional<AppIcon> mark, QWidget *parent)
    : QAbstractButton(parent), color(color), mark(mark) {
    setFixedSize(40, 40);
    setCheckable(true);
    setAutoExclusive(true);
    setCursor(Qt::PointingHandCursor);
    setProperty(cornerRadiusProperty, 20);
    nameControl(this, name);
}

void ColorSwatch::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    const QRectF circle = QRectF(rect()).adjusted(4, 4, -4, -4);
    if (isChecked()) paintBox(painter, rect(), {.border = AppTheme::current().primary, .radius = 20, .borderWidth = 3});
    paintBox(painter, circle, {.fill = color, .radius = 16});
    if (mark) paintIcon(painter, *mark, circle.adjusted(7, 7, -7, -7), Qt::white);
}
