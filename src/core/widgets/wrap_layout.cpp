#include "core/widgets/wrap_layout.h"

WrapLayout::WrapLayout(QWidget *parent, QSize spacing, Qt::Alignment alignment)
    : FlowLayout(parent), gap(spacing), alignment(alignment) {}

QSize WrapLayout::sizeHint() const {
    QSize size(0, 0);
    const QList<QLayoutItem *> shown = shownItems();
    for (const QLayoutItem *item : shown)
        size = {size.width() + item->sizeHint().width() + (item == shown.first() ? 0 : gap.width()),
                std::max(size.height(), item->sizeHint().height())};
    return size.grownBy(contentsMargins());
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
    for (QLayoutItem *item : shownItems()) {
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
