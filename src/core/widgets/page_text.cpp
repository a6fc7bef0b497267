#include "core/widgets/page_text.h"

#include <QAbstractTextDocumentLayout>
#include <QScrollBar>
#include <QWheelEvent>

namespace {

constexpr int widthsAskedFor = 4;

} // namespace

PageText::PageText(QWidget *parent) : DraggedText(parent) {
    setFrameShape(NoFrame);
    setOpenLinks(false);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setWordWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
    viewport()->setAutoFillBackground(false);
    document()->setDocumentMargin(0);
}

// Setting the width back costs as much as setting it, so that is left to the painting.
void PageText::layOut(int width) const {
    if (document()->textWidth() == width) return;
    const QSignalBlocker quiet(document()->documentLayout()); // else it is painted again and again
    document()->setTextWidth(width);
    for (QScrollBar *bar : {horizontalScrollBar(), verticalScrollBar()}) bar->setRange(0, 0); // all of it is seen
}

int PageText::heightForWidth(int width) const {
    const auto known = heights.constFind(width);
    if (known != heights.cend()) return *known;
    layOut(width);
    if (heights.size() >= widthsAskedFor) heights.clear();
    return *heights.insert(width, int(std::ceil(document()->size().height())));
}

void PageText::forgetHeights() {
    heights.clear();
    updateGeometry();
}

// All others scroll the page.
void PageText::keyPressEvent(QKeyEvent *event) {
    const bool isMeant = event->matches(QKeySequence::Copy) || event->matches(QKeySequence::SelectAll);
    isMeant ? QTextBrowser::keyPressEvent(event) : event->ignore();
}

void PageText::paintEvent(QPaintEvent *event) {
    layOut(viewport()->width());
    QTextBrowser::paintEvent(event);
}
