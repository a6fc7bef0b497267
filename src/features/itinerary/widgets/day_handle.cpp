#include "features/itinerary/widgets/day_handle.h"

#include "core/theme/app_colors.h"
#include "core/theme/icons.h"
#include "core/theme/measures.h"
#include "core/theme/paint.h"
#include "core/widgets/tool_tip.h"

#include <QApplication>
#include <QKeyEvent>
#include <QMouseEvent>

namespace {

constexpr QSize box(48, 48);
constexpr int grip = 20;

} // namespace

DayHandle::DayHandle(QWidget *parent) : QWidget(parent) {
    setCursor(Qt::OpenHandCursor);
    setFocusPolicy(Qt::StrongFocus);
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    setPlainToolTip(this, "Drag this day to another place, or press Space and choose it with the arrow keys");
}

void DayHandle::setDay(qint64 number) {
    day = number;
    setAccessibleName(QString("Move day %1").arg(day));
    update();
}

QSize DayHandle::sizeHint() const { return {scaled(grip + Space::xs + box.width()), scaled(box.height())}; }

void DayHandle::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    const AppTheme &theme = AppTheme::current();
    const double side = scaled(grip);
    paintIcon(painter, AppIcon::dragHandle, {0, (height() - side) / 2, side, side},
              isEnabled() ? theme.hint : AppColors::disabledText());
    const QRectF number(side + Space::xs, 0, width() - side - Space::xs, height());
    const bool showsFocus = hasFocus() && window()->testAttribute(Qt::WA_KeyboardFocusChange);
    paintBox(painter, number,
             {.fill = AppColors::elevatedCardBackground(),
              .border = showsFocus ? theme.selectedTab : AppColors::divider(),
              .radius = Radius::medium,
              .borderWidth = showsFocus ? 2. : 1.});
    const double half = number.height() / 2;
    paintText(painter, {number.left(), number.top() + 6, number.width(), half - 8}, "DAY",
              {.size = 9, .weight = 700, .letterSpacing = 0.5, .color = theme.hint});
    paintText(painter, {number.left(), number.top() + half - 4, number.width(), half}, QString::number(day),
              {.size = 18, .weight = 700, .color = theme.text});
}

void DayHandle::mousePressEvent(QMouseEvent *event) {
    if (event->button() == Qt::LeftButton) pressedAt = event->globalPosition().toPoint();
}

void DayHandle::mouseMoveEvent(QMouseEvent *event) {
    const QPoint pointer = event->globalPosition().toPoint();
    if (!pressedAt || !(event->buttons() & Qt::LeftButton)) return;
    if ((pointer - *pressedAt).manhattanLength() < QApplication::startDragDistance()) return;
    pressedAt.reset();
    grabbed(pointer);
}

void DayHandle::keyPressEvent(QKeyEvent *event) {
    if (event->key() == Qt::Key_Space && !event->isAutoRepeat()) return pickedUp();
    QWidget::keyPressEvent(event);
}
