#include "features/shared/widgets/drag_handle.h"

#include "core/theme/app_colors.h"
#include "core/theme/icons.h"
#include "core/theme/measures.h"
#include "core/theme/paint.h"
#include "core/widgets/accessible_role.h"
#include "core/widgets/tool_tip.h"

#include <QApplication>
#include <QKeyEvent>
#include <QMouseEvent>

DragHandle::DragHandle(const QString &toolTip, QWidget *parent) : QWidget(parent) {
    setCursor(Qt::OpenHandCursor);
    setFocusPolicy(Qt::StrongFocus);
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    setPlainToolTip(this, toolTip);
    setAccessibleName("Move this row");
    setAccessibleRole(this, QAccessible::Button);
}

QSize DragHandle::sizeHint() const { return {scaled(grip), scaled(32)}; }

bool DragHandle::showsFocus() const { return hasFocus() && window()->testAttribute(Qt::WA_KeyboardFocusChange); }

void DragHandle::paintGrip(QPainter &painter) const {
    const double side = scaled(grip);
    paintIcon(painter, AppIcon::dragHandle, {0, (height() - side) / 2, side, side},
              isEnabled() ? AppTheme::current().hint : AppColors::disabledText());
}

void DragHandle::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    if (showsFocus())
        paintBox(painter, rect(),
                 {.border = AppTheme::current().selectedTab, .radius = Radius::small, .borderWidth = 2});
    paintGrip(painter);
}

void DragHandle::mousePressEvent(QMouseEvent *event) {
    if (event->button() == Qt::LeftButton) pressedAt = event->globalPosition().toPoint();
}

void DragHandle::mouseMoveEvent(QMouseEvent *event) {
    const QPoint pointer = event->globalPosition().toPoint();
    if (!pressedAt || !(event->buttons() & Qt::LeftButton)) return;
    if ((pointer - *pressedAt).manhattanLength() < QApplication::startDragDistance()) return;
    pressedAt.reset();
    grabbed(pointer);
}

void DragHandle::keyPressEvent(QKeyEvent *event) {
    if (event->key() == Qt::Key_Space && !event->isAutoRepeat()) return pickedUp();
    QWidget::keyPressEvent(event);
}
