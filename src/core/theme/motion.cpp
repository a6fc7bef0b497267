#include "core/theme/motion.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QPainter>
#include <QTimer>
#include <QWidget>

bool movesAllowed() { return QApplication::isEffectEnabled(Qt::UI_General); }

int motion(int milliseconds) { return movesAllowed() ? milliseconds : 0; }

double turningPhase(const QWidget *widget) {
    if (!movesAllowed()) return 0.1;
    static const QElapsedTimer clock = [] {
        QElapsedTimer timer;
        timer.start();
        return timer;
    }();
    auto *target = const_cast<QWidget *>(widget);
    QTimer::singleShot(16, target, [target] { target->update(); });
    return double(clock.elapsed() % 1000) / 1000;
}

void paintSpinner(QPainter &painter, const QRectF &box, const QColor &color, double phase) {
    const double width = std::max(1.5, box.width() / 9);
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setBrush(Qt::NoBrush);
    painter.setPen(QPen(color, width, Qt::SolidLine, Qt::RoundCap));
    const double breath = std::abs(phase - 0.5) * 2; // the arc grows and shrinks while it turns
    painter.drawArc(box.adjusted(width / 2, width / 2, -width / 2, -width / 2), int((90 - phase * 720) * 16),
                    -int((90 + 180 * breath) * 16));
    painter.restore();
}
