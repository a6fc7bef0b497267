#include "core/widgets/cell_grid.h"

#include "core/theme/measures.h"
#include "core/theme/paint.h"
#include "core/widgets/accessible_role.h"

#include <QMouseEvent>

CellGrid::CellGrid(int columns, int headerHeight) : columns(columns), headerHeight(headerHeight) {
    setAccessibleRole(this, QAccessible::Button); // its name is that of the cell that the keys have reached
    setMouseTracking(true);
    setFocusPolicy(Qt::StrongFocus);
    setCursor(Qt::PointingHandCursor);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
}

QRectF CellGrid::boxOf(int cell) const {
    const int place = cell - firstCell() + emptyBefore(), row = place / columns;
    const double side = double(width()) / columns;
    return {side * (place % columns), double(headerHeight + rowHeight() * row), side, double(rowHeight())};
}

std::optional<int> CellGrid::cellAt(QPointF position) const {
    for (int cell = firstCell(); cell < firstCell() + cellCount(); ++cell)
        if (boxOf(cell).contains(position)) return cell;
    return std::nullopt;
}

void CellGrid::paintEvent(QPaintEvent *event) {
    QPainter painter(this);
    for (int cell = firstCell(); cell < firstCell() + cellCount(); ++cell) {
        const QRectF box = boxOf(cell);
        if (!box.intersects(event->rect())) continue;
        paintCell(painter, cell, box, cell == hovered && isAllowed(cell));
        const bool showsFocus = byKeyboard || window()->testAttribute(Qt::WA_KeyboardFocusChange);
        if (hasFocus() && cell == cursor() && showsFocus)
            paintBox(painter, box.adjusted(1, 1, -1, -1),
                     {.border = AppTheme::current().selectedTab, .radius = Radius::medium, .borderWidth = 2});
    }
}

void CellGrid::mouseMoveEvent(QMouseEvent *event) { hover(cellAt(event->position())); }
void CellGrid::leaveEvent(QEvent *) { hover(std::nullopt); }

void CellGrid::mouseReleaseEvent(QMouseEvent *event) {
    byKeyboard = false;
    const auto cell = cellAt(event->position());
    if (event->button() == Qt::LeftButton && cell && isAllowed(*cell)) activated(*cell);
}

void CellGrid::keyPressEvent(QKeyEvent *event) {
    byKeyboard = true;
    switch (event->key()) {
    case Qt::Key_Left:
        return reached(cursor() - 1);
    case Qt::Key_Right:
        return reached(cursor() + 1);
    case Qt::Key_Up:
        return reached(cursor() - columns);
    case Qt::Key_Down:
        return reached(cursor() + columns);
    case Qt::Key_PageUp:
        return reached(cursor() + pageStep(-1));
    case Qt::Key_PageDown:
        return reached(cursor() + pageStep(1));
    case Qt::Key_Return:
    case Qt::Key_Enter:
        if (leavesEnter && leavesEnter(cursor())) return event->ignore();
        [[fallthrough]];
    case Qt::Key_Space:
        if (isAllowed(cursor())) activated(cursor());
        return;
    default:
        QWidget::keyPressEvent(event);
    }
}

void CellGrid::hover(std::optional<int> cell) {
    setCursor(cell && isAllowed(*cell) ? Qt::PointingHandCursor : Qt::ArrowCursor);
    const auto before = std::exchange(hovered, cell);
    if (before == cell) return;
    for (const auto &changed : {before, cell})
        if (changed) update(boxOf(*changed).toAlignedRect());
}
