#include "features/shared/widgets/row_drag.h"

#include "core/theme/app_theme.h"
#include "core/theme/measures.h"
#include "core/theme/paint.h"
#include "core/widgets/scroll_view.h"

#include <QApplication>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QScrollBar>

namespace {

constexpr int edge = 24;  // from the page's border, where it scrolls: a row above it can be reached
constexpr int slack = 24; // whoever stays at the height where he began means a neighbour there

class Picture : public QWidget {
public:
    Picture(const QPixmap &pixmap, QWidget *window) : QWidget(window), pixmap(pixmap) {
        setAttribute(Qt::WA_TransparentForMouseEvents);
        resize(pixmap.deviceIndependentSize().toSize());
    }

protected:
    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        painter.setOpacity(0.92);
        painter.drawPixmap(0, 0, pixmap);
        paintBox(painter, rect(),
                 {.border = withOpacity(AppTheme::current().primary, 0.6), .radius = Radius::medium, .borderWidth = 2});
    }

private:
    const QPixmap pixmap;
};

} // namespace

RowDrag::RowDrag(QWidget *view, Hooks hooks) : QObject(view), view(view), hooks(std::move(hooks)) {
    scrolling.setInterval(16);
    connect(&scrolling, &QTimer::timeout, this, &RowDrag::scrollAtEdge);
    connect(qApp, &QApplication::focusChanged, this, [this] {
        if (!picture) cancel(); // the keys move something else now
    });
}

RowDrag::~RowDrag() { delete picture; }

void RowDrag::begin(qint64 key) {
    cancel();
    held = key;
    qApp->installEventFilter(this);
    hooks.mark(held, over);
}

void RowDrag::end() {
    qApp->removeEventFilter(this);
    scrolling.stop();
    delete picture;
    held.reset();
    over.reset();
    hooks.mark({}, {});
}

void RowDrag::pickUp(qint64 key) { begin(key); }

void RowDrag::grab(qint64 key, const QPixmap &pixmap, QPoint pictureAt, QPoint at) {
    begin(key);
    picture = new Picture(pixmap, view->window());
    grabbedAt = at - pictureAt;
    firstHeight = at.y();
    picture->show();
    scrolling.start();
    follow(at);
}

void RowDrag::aim(Key target) {
    if (target == held) target.reset();
    if (std::exchange(over, target) != target) hooks.mark(held, over);
}

void RowDrag::drop() {
    const Key carried = held, target = over;
    if (!carried) return;
    end();
    if (target) hooks.drop(*carried, *target);
}

void RowDrag::cancel() {
    if (held) end();
}

void RowDrag::follow(QPoint at) {
    pointer = at;
    picture->move(view->window()->mapFromGlobal(at - grabbedAt));
    picture->raise();
    aim(hooks.keyAt(at));
}

void RowDrag::scrollAtEdge() {
    const QScrollArea *area = scrollAreaAround(view);
    if (!area) return;
    const int y = area->viewport()->mapFromGlobal(pointer).y(), height = area->viewport()->height();
    const int beyond = y < edge ? y - edge : std::max(0, y - (height - edge)); // the nearer, the faster
    if (beyond == 0) return;
    const int nearer = beyond < 0 ? firstHeight - pointer.y() : pointer.y() - firstHeight;
    if (nearer < slack && y > 0 && y < height - 1) return; // at the very end the screen may end, too
    QScrollBar *bar = area->verticalScrollBar();
    bar->setValue(bar->value() + std::clamp(beyond / 2, -24, 24));
    aim(hooks.keyAt(pointer));
}

bool RowDrag::eventFilter(QObject *object, QEvent *event) {
    if (!object->isWidgetType() && object != qApp)
        return false; // the window itself has to see that a button is released
    switch (event->type()) {
    case QEvent::ShortcutOverride: // Escape closes no dialog meanwhile
    case QEvent::KeyPress:
        if (static_cast<QKeyEvent *>(event)->key() != Qt::Key_Escape) return false;
        if (event->type() == QEvent::KeyPress) cancel();
        event->accept();
        return true;
    case QEvent::MouseMove:
        if (!picture) return false;
        follow(static_cast<QMouseEvent *>(event)->globalPosition().toPoint());
        return true;
    case QEvent::MouseButtonRelease:
        if (!picture) return false;
        if (!over && hooks.missed) hooks.missed(pointer);
        drop();
        return true;
    case QEvent::ApplicationDeactivate:
        cancel();
        return false;
    default:
        return false;
    }
}
