#include "core/widgets/spinner.h"

#include "core/theme/motion.h"

#include <QPainter>

Spinner::Spinner(int side, ThemeColor color, QWidget *parent) : QWidget(parent), side(side), color(color) {
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    setAccessibleName("Loading");
}

void Spinner::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    paintSpinner(painter, QRectF(rect()), color, turningPhase(this));
}

#include "moc_spinner.cpp"
