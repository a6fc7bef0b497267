#include "core/widgets/pages_view.h"

#include "core/theme/measures.h"
#include "core/theme/shadow.h"
#include "core/widgets/accessible_role.h"

#include <QKeyEvent>
#include <QPaintEvent>
#include <QPainter>
#include <QScrollBar>

namespace {

constexpr int space = Space::l;   // around each page
constexpr int mostTimesHigh = 20; // as wide; a strip that is longer gets narrower

QSize shownSize(const QSizeF &page, int width) {
    const QSizeF room(width, mostTimesHigh * width);
    return page.scaled(room, Qt::KeepAspectRatio).toSize().expandedTo({1, 1});
}

} // namespace

PagesView::PagesView(const QList<QSizeF> &sizes, QWidget *parent) : QAbstractScrollArea(parent), sizes(sizes) {
    setFrameShape(NoFrame);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    viewport()->setAutoFillBackground(false);
    setAccessibleName("Pages");
    setAccessibleRole(this, QAccessible::StaticText);
    layOut();
}

QRect PagesView::boxOf(int page) const { return boxes[page].translated(0, -verticalScrollBar()->value()); }

int PagesView::pageAt(int y) const {
    const auto below = std::ranges::upper_bound(boxes, y, {}, &QRect::top);
    return std::max(0, int(below - boxes.begin()) - 1);
}

std::pair<int, int> PagesView::pagesInSight() const {
    const int top = verticalScrollBar()->value();
    return {pageAt(top), pageAt(top + viewport()->height())};
}

void PagesView::paintEvent(QPaintEvent *event) {
    QPainter painter(viewport());
    const auto [first, last] = pagesInSight();
    for (int page = first; page <= last; ++page) {
        const QRect box = boxOf(page);
        if (!event->rect().intersects(box.adjusted(-space, -space, space, space))) continue;
        for (const BoxShadow &shadow : AppStyles::shadowSubtle()) paintShadow(painter, box, 0, shadow);
        painter.fillRect(box, Qt::white);
        painter.save();
        painter.setClipRect(box);
        paintPage(painter, page, box);
        painter.restore();
    }
}

void PagesView::layOut() {
    const int width = std::max(1, viewport()->width() - 2 * space);
    boxes.clear();
    int top = space;
    for (const QSizeF &size : sizes) {
        const QSize shown = shownSize(size, width);
        boxes << QRect(QPoint(space + (width - shown.width()) / 2, top), shown);
        top += shown.height() + space;
    }
    QScrollBar *bar = verticalScrollBar();
    bar->setPageStep(viewport()->height());
    bar->setSingleStep(3 * space);
    bar->setRange(0, std::max(0, top - viewport()->height()));
}

// What stands at the upper edge stays there.
void PagesView::resizeEvent(QResizeEvent *event) {
    QAbstractScrollArea::resizeEvent(event);
    const int top = verticalScrollBar()->value(), page = pageAt(top);
    const double part = double(top - boxes[page].top()) / boxes[page].height();
    layOut();
    if (top > 0) verticalScrollBar()->setValue(boxes[page].top() + int(std::lround(part * boxes[page].height())));
}

void PagesView::keyPressEvent(QKeyEvent *event) {
    if (event->key() == Qt::Key_Home) return verticalScrollBar()->triggerAction(QScrollBar::SliderToMinimum);
    if (event->key() == Qt::Key_End) return verticalScrollBar()->triggerAction(QScrollBar::SliderToMaximum);
    QAbstractScrollArea::keyPressEvent(event);
}

#include "moc_pages_view.cpp"
