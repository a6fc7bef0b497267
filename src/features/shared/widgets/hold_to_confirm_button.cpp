#include "features/shared/widgets/hold_to_confirm_button.h"

#include "core/theme/app_colors.h"
#include "core/theme/measures.h"
#include "core/theme/paint.h"
#include "features/shared/widgets/toasts.h"

#include <QKeyEvent>

using namespace std::chrono_literals;

namespace {

const TextStyle labelStyle{.size = 14, .weight = 700};

bool isHoldKey(const QKeyEvent *event) {
    return event->key() == Qt::Key_Space || event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
}

} // namespace

HoldToConfirmButton::HoldToConfirmButton(const QString &label, QWidget *parent) : QAbstractButton(parent), hold(this) {
    setText(label);
    setFocusPolicy(Qt::StrongFocus);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    keyRelease.setSingleShot(true);
    connect(&keyRelease, &QTimer::timeout, this, &HoldToConfirmButton::release);
    hold.setStartValue(0.0);
    hold.setEndValue(1.0);
    hold.setDuration(2000);
    connect(&hold, &QVariantAnimation::valueChanged, this, QOverload<>::of(&QWidget::update));
    connect(&hold, &QVariantAnimation::finished, this, [this] {
        if (progress() >= 1) Q_EMIT confirmed();
    });
}

QSize HoldToConfirmButton::sizeHint() const {
    return {int(std::ceil(QFontMetricsF(labelStyle.font()).horizontalAdvance(text()))) + 2 * Space::l,
            int(48 * std::max(1.0, textScale()))};
}

void HoldToConfirmButton::startHolding() {
    held = true;
    hold.setDirection(QVariantAnimation::Forward);
    if (hold.state() != QVariantAnimation::Running) hold.start();
}

void HoldToConfirmButton::stopHolding() {
    held = false;
    if (progress() >= 1) return;
    hold.setDirection(QVariantAnimation::Backward);
    if (hold.state() != QVariantAnimation::Running) hold.start();
}

void HoldToConfirmButton::release() {
    if (!held) return;
    if (progress() < 0.9)
        showSnackBar(
            {.text = "Please press and hold the button for 2 seconds to confirm.", .duration = 2s, .context = this});
    stopHolding();
}

void HoldToConfirmButton::mousePressEvent(QMouseEvent *event) {
    if (event->button() == Qt::LeftButton) startHolding();
}

void HoldToConfirmButton::mouseMoveEvent(QMouseEvent *event) {
    if (held && !rect().contains(event->pos())) stopHolding(); // it has become a drag
}

void HoldToConfirmButton::mouseReleaseEvent(QMouseEvent *event) {
    if (event->button() == Qt::LeftButton) release();
}

void HoldToConfirmButton::keyPressEvent(QKeyEvent *event) {
    if (!isHoldKey(event)) return QAbstractButton::keyPressEvent(event);
    keyRelease.stop();
    if (!event->isAutoRepeat() && !held) startHolding();
}

void HoldToConfirmButton::keyReleaseEvent(QKeyEvent *event) {
    if (!isHoldKey(event)) return QAbstractButton::keyReleaseEvent(event);
    if (!event->isAutoRepeat()) keyRelease.start(50ms);
}

void HoldToConfirmButton::focusOutEvent(QFocusEvent *event) {
    keyRelease.stop();
    if (held) stopHolding();
    QAbstractButton::focusOutEvent(event);
}

void HoldToConfirmButton::paintEvent(QPaintEvent *) {
    const QColor red = AppTheme::current().error;
    const QRectF box = rect();
    QPainter painter(this);
    paintBox(painter, box, {.fill = withOpacity(red, 0.1 * progress()), .radius = Radius::control});
    painter.save();
    painter.setClipRect(QRectF(box.left(), box.top(), box.width() * progress(), box.height()));
    paintBox(painter, box, {.fill = withOpacity(red, 0.2), .radius = Radius::control});
    painter.restore();
    paintBox(painter, box, {.border = red, .radius = Radius::control});
    TextStyle style = labelStyle;
    style.color = AppColors::errorText();
    paintText(painter, box.adjusted(Space::l, 0, -Space::l, 0), text(), style);
}

#include "moc_hold_to_confirm_button.cpp"
