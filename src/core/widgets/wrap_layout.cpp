#include "core/widgets/wrap_layout.h"

#include <QWidget>

WrapLayout::WrapLayout(QWidget *parent, QSize spacing, Qt::Alignment alignment)
    : QLayout(parent), gap(spacing), alignment(alignment) {}

WrapLayout::~WrapLayout() { qDeleteAll(items); }

void WrapLayout::addItem(QLayoutItem *item) {
    items.append(item);
    invalidate();
}

QLayoutItem *WrapLayout::takeAt(int index) {
    if (index < 0 || index >= items.size()) return nullptr;
    invalidate();
    return items.takeAt(index);
}

int WrapLayout::heightForWidth(int width) const { return place({0, 0, width, 0}, false); }

QSize WrapLayout::sizeHint() const {
    QSize size(0, 0);
    int shown = 0;
    for (const QLayoutItem *item : items) {
        if (item->isEmpty()) continue;
        size = {size.width() + item->sizeHint().width() + (shown++ ? gap.width() : 0),
                std::max(size.height(), item->sizeHint().height())};
    }
    const QMargins margins = contentsMargins();
    return size.grownBy(margins);
}

QSize WrapLayout::minimumSize() const {
    QSize size(0, 0);
    for (const QLayoutItem *item : items)
        if (!item->isEmpty()) size = size.expandedTo(item->minimumSize());
    return size.grownBy(contentsMargins());
}

void WrapLayout::setGeometry(const QRect &box) {
    QLayout::setGeometry(box);
    place(box, true);
}

int WrapLayout::place(const QRect &box, bool move) const {
    const QRect inside = box.marginsRemoved(contentsMargins());
    struct Placed {
        QLayoutItem *item;
        QSize size;
    };
    QList<Placed> row;
    int y = inside.top(), rowWidth = 0, rowHeight = 0;
    const auto endRow = [&] {
        const int free = inside.width() - rowWidth;
        int x = inside.left() + (alignment & Qt::AlignRight ? free : alignment & Qt::AlignHCenter ? free / 2 : 0);
        for (const Placed &placed : row) {
            if (move) placed.item->setGeometry({QPoint(x, y + (rowHeight - placed.size.height()) / 2), placed.size});
            x += placed.size.width() + gap.width();
        }
        y += rowHeight;
        row.clear();
        rowWidth = rowHeight = 0;
    };
    for (QLayoutItem *item : items) {
        if (item->isEmpty()) continue;
        QSize size = item->sizeHint();
        size.setWidth(std::min(size.width(), std::max(inside.width(), item->minimumSize().width())));
        if (item->hasHeightForWidth()) size.setHeight(item->heightForWidth(size.width()));
        if (!row.isEmpty() && rowWidth + gap.width() + size.width() > inside.width()) {
            endRow();
            y += gap.height();
        }
        rowWidth += size.width() + (row.isEmpty() ? 0 : gap.width());
        rowHeight = std::max(rowHeight, size.height());
        row.append({item, size});
    }
    endRow();
    return y - box.top() + contentsMargins().bottom();
}
