#include "features/itinerary/widgets/day_drag.h"

#include "core/theme/app_theme.h"
#include "core/theme/measures.h"
#include "core/theme/paint.h"
#include "core/widgets/scroll_view.h"

#include <QApplication>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QScrollBar>

namespace {

constexpr int edge = 56; // from the page's border, where it scrolls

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

DayDrag::DayDrag(QWidget *view, Hooks hooks) : QObject(view), view(view), hooks(std::move(hooks)) {
    scrolling.setInterval(16);
    connect(&scrolling, &QTimer::timeout, this, &DayDrag::scrollAtEdge);
    connect(qApp, &QApplication::focusChanged, this, [this] {
        if (!picture) cancel(); // the keys move something else now
    });
}

DayDrag::~DayDrag() { delete picture; }

void DayDrag::begin(qint64 carried) {
    cancel();
    day = carried;
    qApp->installEventFilter(this);
    hooks.mark(day, over);
}

void DayDrag::end() {
    qApp->removeEventFilter(this);
    scrolling.stop();
    delete picture;
    day.reset();
    over.reset();
    hooks.mark({}, {});
}

void DayDrag::pickUp(qint64 carried) { begin(carried); }

void DayDrag::grab(qint64 carried, const QPixmap &pixmap, QPoint pictureAt, QPoint at) {
    begin(carried);
    picture = new Picture(pixmap, view->window());
    grabbedAt = at - pictureAt;
    picture->show();
    scrolling.start();
    follow(at);
}

void DayDrag::aim(Day target) {
    if (target == day) target.reset();
    if (std::exchange(over, target) != target) hooks.mark(day, over);
}

void DayDrag::drop() {
    const Day carried = day, target = over;
    if (!carried) return;
    end();
    if (target) hooks.drop(*carried, *target);
}

void DayDrag::cancel() {
    if (day) end();
}

void DayDrag::follow(QPoint at) {
    pointer = at;
    picture->move(view->window()->mapFromGlobal(at - grabbedAt));
    picture->raise();
    aim(hooks.dayAt(at));
}

void DayDrag::scrollAtEdge() {
    const QScrollArea *area = scrollAreaAround(view);
    if (!area) return;
    const int y = area->viewport()->mapFromGlobal(pointer).y(), height = area->viewport()->height();
    const int beyond = y < edge ? y - edge : std::max(0, y - (height - edge)); // the nearer, the faster
    if (beyond == 0) return;
    QScrollBar *bar = area->verticalScrollBar();
    bar->setValue(bar->value() + std::clamp(beyond / 3, -24, 24));
    aim(hooks.dayAt(pointer));
}

bool DayDrag::eventFilter(QObject *object, QEvent *event) {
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
        drop();
        return true;
    case QEvent::ApplicationDeactivate:
        cancel();
        return false;
    default:
        return false;
    }
}
