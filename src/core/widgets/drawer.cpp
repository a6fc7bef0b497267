#include "core/widgets/drawer.h"

#include "core/theme/app_colors.h"
#include "core/theme/motion.h"
#include "core/widgets/tab_order.h"

#include <QApplication>
#include <QKeyEvent>
#include <QPainter>

Drawer::Drawer(QWidget *page) : QWidget(page) {
    hide();
    setFocusPolicy(Qt::ClickFocus);
    page->installEventFilter(this);
    slide.setStartValue(0.0);
    slide.setEndValue(1.0);
    slide.setEasingCurve(QEasingCurve::OutCubic);
    connect(&slide, &QVariantAnimation::valueChanged, this, &Drawer::place);
    connect(&slide, &QVariantAnimation::finished, this, [this] { setVisible(isOpening()); });
}

void Drawer::hold(QWidget *held) {
    panel = held;
    panel->setParent(this);
    panel->show();
}

void Drawer::open() {
    focusBefore = QApplication::focusWidget();
    slide.setDirection(QAbstractAnimation::Forward);
    slide.setDuration(motion(250));
    setGeometry(parentWidget()->rect());
    show();
    raise();
    setFocus();
    slide.start();
}

void Drawer::close() {
    if (isHidden()) return;
    if (focusBefore && isAncestorOf(QApplication::focusWidget())) focusBefore->setFocus();
    slide.setDirection(QAbstractAnimation::Backward);
    slide.start();
}

void Drawer::place() {
    if (!panel || panel->parentWidget() != this) return;
    const int width = std::min(panel->sizeHint().width(), this->width());
    const double shown = slide.currentValue().toDouble();
    panel->setGeometry(int(std::lround((shown - 1) * width)), 0, width, height());
    update();
}

bool Drawer::eventFilter(QObject *object, QEvent *event) {
    if (object == parentWidget() && event->type() == QEvent::Resize) {
        setGeometry(parentWidget()->rect());
        place();
    }
    return QWidget::eventFilter(object, event);
}

bool Drawer::focusNextPrevChild(bool next) { return moveFocusWithin(this, next); }

void Drawer::keyPressEvent(QKeyEvent *event) {
    if (event->key() == Qt::Key_Escape) close();
}

void Drawer::mousePressEvent(QMouseEvent *event) {
    if (!childAt(event->pos())) close(); // else it hit a gap in the panel
}

void Drawer::paintEvent(QPaintEvent *event) {
    QColor barrier = AppColors::barrier();
    barrier.setAlphaF(barrier.alphaF() * float(slide.currentValue().toDouble()));
    QPainter(this).fillRect(event->rect(), barrier);
}
