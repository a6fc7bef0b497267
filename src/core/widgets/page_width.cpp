#include "core/widgets/page_width.h"

#include <QBoxLayout>

namespace {

QSpacerItem *makeSide() { return new QSpacerItem(0, 0, QSizePolicy::Expanding, QSizePolicy::Minimum); }

} // namespace

QLayout *inPageWidth(QWidget *page, int widest) {
    page->setMaximumWidth(widest);
    auto *row = new QHBoxLayout;
    row->addItem(makeSide());
    row->addWidget(page, 1); // the sides get what it can't take
    row->addItem(makeSide());
    return row;
}
