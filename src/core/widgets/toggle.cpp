#include "core/widgets/toggle.h"

#include "core/theme/motion.h"
#include "core/theme/paint.h"

Toggle::Toggle(const QString &accessibleName, QWidget *parent) : QCheckBox(parent) {
    setAccessibleName(accessibleName);
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    slide.setEndValue(0.0);
    connect(&slide, &QVariantAnimation::valueChanged, this, QOverload<>::of(&QWidget::update));
    connect(this, &QCheckBox::toggled, this, [this](bool on) {
        slide.stop();
        slide.setStartValue(slide.currentValue());
        slide.setEndValue(on ? 1.0 : 0.0);
        slide.setDuration(isVisible() ? motion(120) : 0);
        slide.start();
        update();
    });
}

void Toggle::paintEvent(QPaintEvent *) {
    const AppTheme &theme = AppTheme::current();
    const double place = slide.state() == QVariantAnimation::Running ? slide.currentValue().toDouble()
                         : isChecked()                               ? 1
                                                                     : 0;
    const QRectF track = rect();
    const QColor on = underMouse() && isEnabled() ? blend(theme.primary, withOpacity(Qt::black, 0.08)) : theme.primary;
    QPainter painter(this);
    if (!isEnabled()) painter.setOpacity(0.4);
    paintBox(painter, track,
             {.fill = isChecked() ? on : theme.inputFill,
              .border = isChecked() ? on : theme.hint,
              .radius = track.height() / 2,
              .borderWidth = 1.5});
    const double side = track.height() * (isChecked() ? 0.7 : 0.54), reach = track.width() - track.height();
    const QPointF middle(track.left() + track.height() / 2 + reach * place, track.center().y());
    paintBox(painter, {middle.x() - side / 2, middle.y() - side / 2, side, side},
             {.fill = isChecked() ? QColor(Qt::white) : theme.hint, .radius = side / 2});
}

#include "moc_toggle.cpp"
