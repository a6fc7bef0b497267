#include "core/widgets/cross_fade.h"

#include "core/theme/motion.h"
#include "core/widgets/settled_layouts.h"

#include <QPainter>
#include <QVariantAnimation>
#include <QWidget>

namespace {

class FadingPicture : public QWidget {
public:
    FadingPicture(QWidget *window, int milliseconds) : QWidget(window), picture(window->grab()) {
        setAttribute(Qt::WA_TransparentForMouseEvents);
        setGeometry(window->rect());
        opacity.setStartValue(1.0);
        opacity.setEndValue(0.0);
        opacity.setDuration(motion(milliseconds));
        opacity.setEasingCurve(QEasingCurve::OutCubic);
        connect(&opacity, &QVariantAnimation::valueChanged, this, [this] {
            raise(); // also above what the window has opened since
            update();
        });
        QMetaObject::invokeMethod(this, &QWidget::raise, Qt::QueuedConnection); // and before its first picture
        connect(&opacity, &QVariantAnimation::finished, this, &QObject::deleteLater);
        show();
        opacity.start();
    }

protected:
    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        painter.setOpacity(opacity.currentValue().toDouble());
        painter.drawPixmap(0, 0, picture);
    }

private:
    QPixmap picture;
    QVariantAnimation opacity;
};

} // namespace

void crossFade(QWidget *window, int milliseconds) {
    if (!movesAllowed() || !window->isVisible()) return;
    settleLayouts();
    new FadingPicture(window, milliseconds);
}
