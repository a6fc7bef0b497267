#include "features/workspace/presentation/sidebar_handle.h"

#include "core/theme/app_theme.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/workspace/domain/sidebar_width.h"

#include <QMouseEvent>
#include <QPainter>

SidebarHandle::SidebarHandle(Scope &scope, QWidget *parent) : QWidget(parent), scope(scope) {
    setFixedWidth(sidebarHandleWidth);
    setCursor(Qt::SplitHCursor);
    scope.watch(isSidebarDraggingProvider, this, [this](bool) { update(); });
}

void SidebarHandle::mousePressEvent(QMouseEvent *event) {
    if (event->button() != Qt::LeftButton) return event->ignore();
    grip = event->globalPosition().x() - scope.read(sidebarWidthProvider);
    scope.write(isSidebarDraggingProvider, true);
}

void SidebarHandle::mouseMoveEvent(QMouseEvent *event) {
    if (!scope.read(isSidebarDraggingProvider)) return;
    const double width = event->globalPosition().x() - grip;
    scope.write(sidebarWidthProvider, SidebarWidth::fitted(width, parentWidget()->width()));
}

void SidebarHandle::mouseReleaseEvent(QMouseEvent *) { scope.write(isSidebarDraggingProvider, false); }

void SidebarHandle::hideEvent(QHideEvent *) { scope.write(isSidebarDraggingProvider, false); }

void SidebarHandle::paintEvent(QPaintEvent *) {
    if (scope.read(isSidebarDraggingProvider))
        QPainter(this).fillRect(QRect(width() / 2 - 1, 0, 2, height()), AppTheme::current().primary);
}
