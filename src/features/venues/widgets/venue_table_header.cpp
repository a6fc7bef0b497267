#include "features/venues/widgets/venue_table_header.h"

#include "core/theme/measures.h"
#include "core/theme/paint.h"

#include <QAccessible>
#include <QKeyEvent>

VenueTableHeader::VenueTableHeader(QWidget *parent) : QHeaderView(Qt::Horizontal, parent) {
    setSectionsClickable(true);
    setHighlightSections(false);
    setSectionResizeMode(Fixed);
    setMinimumSectionSize(0); // else the column of ticks would be wider than it is told
    setDefaultAlignment(Qt::AlignLeft | Qt::AlignVCenter);
    setFocusPolicy(Qt::TabFocus);
    setMouseTracking(true);
    connect(this, &QHeaderView::sectionClicked, this, [this](int column) { chosen(VenueColumn(column)); });
}

void VenueTableHeader::setSort(std::optional<ColumnSort> now) {
    sort = now;
    viewport()->update();
    tell();
}

void VenueTableHeader::initStyleOptionForIndex(QStyleOptionHeader *option, int column) const {
    QHeaderView::initStyleOptionForIndex(option, column);
    if (VenueColumn(column) == VenueColumn::Coordinates) option->textAlignment = Qt::AlignCenter;
    if (sort && int(sort->column) == column)
        option->sortIndicator = sort->isAscending ? QStyleOptionHeader::SortUp : QStyleOptionHeader::SortDown;
    option->state.setFlag(QStyle::State_MouseOver,
                          option->state & QStyle::State_MouseOver && isSortable(VenueColumn(column)));
}

void VenueTableHeader::paintSection(QPainter *painter, const QRect &box, int column) const {
    QHeaderView::paintSection(painter, box, column);
    if (hasFocus() && column == current)
        paintBox(*painter, box.adjusted(3, 6, -3, -6),
                 {.border = AppTheme::current().selectedTab, .radius = Radius::medium, .borderWidth = 2});
}

void VenueTableHeader::mouseMoveEvent(QMouseEvent *event) {
    QHeaderView::mouseMoveEvent(event);
    const int column = logicalIndexAt(event->pos());
    setCursor(column >= 0 && isSortable(VenueColumn(column)) ? Qt::PointingHandCursor : Qt::ArrowCursor);
}

void VenueTableHeader::reach(int column) {
    current = column;
    viewport()->update();
    tell();
    reached(VenueColumn(column));
}

void VenueTableHeader::tell() {
    QString name = "Sort by " + labelOf(VenueColumn(current));
    if (sort && int(sort->column) == current) name += sort->isAscending ? ", sorted upwards" : ", sorted downwards";
    setAccessibleName(name);
    QAccessibleEvent change(this, QAccessible::NameChanged);
    QAccessible::updateAccessibility(&change);
}

void VenueTableHeader::keyPressEvent(QKeyEvent *event) {
    const auto step = [this](int by) {
        for (int column = current + by; column >= 0 && column < count(); column += by)
            if (isSortable(VenueColumn(column))) return reach(column);
    };
    switch (event->key()) {
    case Qt::Key_Left:
        return step(-1);
    case Qt::Key_Right:
        return step(1);
    case Qt::Key_Return:
    case Qt::Key_Enter:
    case Qt::Key_Space:
        return chosen(VenueColumn(current));
    case Qt::Key_Down:
        return parentWidget()->setFocus(Qt::TabFocusReason);
    default:
        event->ignore();
    }
}

void VenueTableHeader::focusInEvent(QFocusEvent *event) {
    QHeaderView::focusInEvent(event);
    reach(sort ? int(sort->column) : current);
}

void VenueTableHeader::focusOutEvent(QFocusEvent *event) {
    QHeaderView::focusOutEvent(event);
    viewport()->update();
}
