#include "core/widgets/page_width.h"

#include <QBoxLayout>

namespace {

constexpr int widestPage = 1440;

QSpacerItem *makeSide() { return new QSpacerItem(0, 0, QSizePolicy::Expanding, QSizePolicy::Minimum); }

} // namespace

QLayout *inPageWidth(QWidget *page) {
    page->setMaximumWidth(widestPage);
    auto *row = new QHBoxLayout;
    row->setContentsMargins(0, 0, 0, 0);
    row->addItem(makeSide());
    row->addWidget(page, 1); // the sides get what it can't take
    row->addItem(makeSide());
    return row;
}
