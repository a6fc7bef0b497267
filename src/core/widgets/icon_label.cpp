#include "core/widgets/icon_label.h"

#include <QPainter>

IconLabel::IconLabel(AppIcon icon, IconLook look, QWidget *parent) : QWidget(parent), icon(icon), look(look) {
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
}

void IconLabel::setIcon(AppIcon other) {
    icon = other;
    update();
}

void IconLabel::setColor(ThemeColor color) {
    look.color = color;
    update();
}

void IconLabel::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    paintIcon(painter, icon, rect(), isEnabled() ? QColor(look.color) : AppTheme::current().disabled);
}

#include "moc_icon_label.cpp"
