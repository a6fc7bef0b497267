#include "core/widgets/page_width.h"

#include <QBoxLayout>
#include <QCoreApplication>
#include <QWheelEvent>

namespace {

// The wheel scrolls the page from beside it, too: nobody sees where that ends.
class PageSide final : public QWidget {
public:
    explicit PageSide(QWidget *page) : page(page) { setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred); }

protected:
    void wheelEvent(QWheelEvent *event) override {
        const QPoint edge(0, page->mapFromGlobal(event->globalPosition().toPoint()).y());
        event->ignore(); // unless something in the page scrolls
        for (QWidget *each = page->childAt(edge); each && each != page; each = each->parentWidget()) {
            QWheelEvent there(each->mapFrom(page, edge), page->mapToGlobal(edge), event->pixelDelta(),
                              event->angleDelta(), event->buttons(), event->modifiers(), event->phase(),
                              event->inverted(), event->source());
            QCoreApplication::sendEvent(each, &there);
            if (there.isAccepted()) return event->accept();
        }
    }

private:
    QWidget *const page;
};

} // namespace

QLayout *inPageWidth(QWidget *page, int widest) {
    page->setMaximumWidth(widest);
    auto *row = new QHBoxLayout;
    row->setSpacing(0);
    row->addWidget(new PageSide(page));
    row->addWidget(page, 1); // the sides get what it can't take
    row->addWidget(new PageSide(page));
    return row;
}
