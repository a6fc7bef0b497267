#include "core/widgets/slide_view.h"

#include "core/theme/motion.h"
#include "core/widgets/settled_layouts.h"

#include <QPainter>
#include <QVariantAnimation>
#include <QWidget>

namespace {

class Slide : public QWidget {
public:
    Slide(QWidget *view, QPixmap before, int direction)
        : QWidget(view->parentWidget()), before(std::move(before)), after(view->grab()), direction(direction) {
        setAttribute(Qt::WA_TransparentForMouseEvents);
        setGeometry(view->geometry());
        progress.setStartValue(0.0);
        progress.setEndValue(1.0);
        progress.setDuration(motion(300));
        progress.setEasingCurve(QEasingCurve::OutCubic);
        connect(&progress, &QVariantAnimation::valueChanged, this, [this] { update(); });
        connect(&progress, &QVariantAnimation::finished, this, &QObject::deleteLater);
        show();
        progress.start();
    }

protected:
    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        const double way = progress.currentValue().toDouble();
        painter.fillRect(rect(), window()->palette().window());
        painter.setOpacity(1 - way);
        painter.drawPixmap(QPointF(-direction * way * width(), 0), before);
        painter.setOpacity(way);
        painter.drawPixmap(QPointF(direction * (1 - way) * width(), 0), after);
    }

private:
    const QPixmap before, after;
    const int direction;
    QVariantAnimation progress;
};

} // namespace

void slideView(QWidget *view, int direction, const std::function<void()> &change) {
    const bool moves = movesAllowed() && view->isVisible();
    const QPixmap before = moves ? view->grab() : QPixmap();
    change();
    if (!moves) return;
    settleLayouts();
    new Slide(view, before, direction);
}
