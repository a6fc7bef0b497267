#include "features/tour_overview/widgets/panel_handle.h"

#include "core/theme/app_colors.h"
#include "core/theme/icons.h"
#include "core/theme/paint.h"
#include "core/widgets/scroll_view.h"
#include "core/widgets/tool_tip.h"

#include <QKeyEvent>
#include <QMouseEvent>
#include <QScrollBar>

namespace {

constexpr int lowerEdge = 100, upperEdge = 180, scrollStep = 15, keyStep = 40;

} // namespace

PanelHandle::PanelHandle(Scope &scope, const PanelHeight &height, const QWidget *panel, const QString &name)
    : scope(scope), chosen(height), panel(panel) {
    setFixedSize(64, 20);
    setCursor(Qt::SizeVerCursor);
    setFocusPolicy(Qt::TabFocus);
    nameControl(this, name);
    scrolling.setInterval(50);
    scrolling.callOnTimeout(this, [this] { scrollAlong(); });
}

void PanelHandle::grow(double pixels) {
    scope.write(chosen, std::max(leastHeight, scope.read(chosen).value_or(panel->height()) + pixels));
}

void PanelHandle::scrollAlong() {
    const QScrollArea *page = scrollAreaAround(this);
    if (!page) return;
    grow(direction * scrollStep);
    page->verticalScrollBar()->setValue(page->verticalScrollBar()->value() + direction * scrollStep);
}

void PanelHandle::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    const AppTheme &theme = AppTheme::current();
    paintBox(painter, rect(),
             {.fill = AppColors::elevatedCardBackground(),
              .border = hasFocus() ? theme.selectedTab : AppColors::divider(),
              .radius = rect().height() / 2.0});
    paintIcon(painter, AppIcon::dragHandle, QRectF(width() / 2.0 - 9, 1, 18, 18), AppColors::subtleText());
}

void PanelHandle::mousePressEvent(QMouseEvent *event) {
    if (event->button() == Qt::LeftButton) pointer = event->globalPosition().y();
}

void PanelHandle::mouseMoveEvent(QMouseEvent *event) {
    if (!pointer) return;
    const double now = event->globalPosition().y();
    grow(now - std::exchange(*pointer, now));
    const double inWindow = now - window()->mapToGlobal(QPoint()).y();
    direction = inWindow > window()->height() - lowerEdge ? 1 : inWindow < upperEdge ? -1 : 0;
    if (direction == 0)
        scrolling.stop();
    else if (!scrolling.isActive())
        scrolling.start();
}

void PanelHandle::mouseReleaseEvent(QMouseEvent *) {
    pointer.reset();
    scrolling.stop();
}

void PanelHandle::keyPressEvent(QKeyEvent *event) {
    if (event->key() == Qt::Key_Down) return grow(keyStep);
    if (event->key() == Qt::Key_Up) return grow(-keyStep);
    QWidget::keyPressEvent(event);
}
