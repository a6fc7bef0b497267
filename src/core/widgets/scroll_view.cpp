#include "core/widgets/scroll_view.h"

#include "core/theme/app_style.h"
#include "core/widgets/accessible_role.h"
#include "core/widgets/page_storage.h"

#include <QKeyEvent>
#include <QScrollBar>

ScrollView::ScrollView(QWidget *content, QWidget *parent) : QScrollArea(parent) {
    setAccessibleRole(this, QAccessible::Client);
    setFrameShape(NoFrame);
    setWidgetResizable(true);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setWidget(content);
    // setWidget() has given both a background of their own; what lies below shall shine through.
    content->setAutoFillBackground(false);
    viewport()->setAutoFillBackground(false);
    QSizePolicy policy(QSizePolicy::Preferred, QSizePolicy::Preferred);
    policy.setHeightForWidth(true);
    setSizePolicy(policy);
    setFocusPolicy(Qt::NoFocus); // the Tab key stops here only while there is something to scroll
    connect(verticalScrollBar(), &QScrollBar::rangeChanged, this,
            [this](int, int last) { setFocusPolicy(last > 0 ? Qt::StrongFocus : Qt::NoFocus); });
}

void ScrollView::keepBarBeside() { verticalScrollBar()->setProperty(liesBesideProperty, true); }

void ScrollView::openWhereLeft(const QString &viewName) {
    key = "scrolled: " + viewName;
    connect(verticalScrollBar(), &QScrollBar::rangeChanged, this, [this] {
        if (!isOpen) verticalScrollBar()->setValue(storedOnPage(this, key).toInt());
    });
    connect(verticalScrollBar(), &QScrollBar::valueChanged, this, [this](int value) {
        if (isOpen && isVisible()) storeOnPage(this, key, value);
    });
}

// What is painted has been laid out; from then on the user scrolls.
bool ScrollView::viewportEvent(QEvent *event) {
    if (event->type() == QEvent::Paint) isOpen = true;
    return QScrollArea::viewportEvent(event);
}

void ScrollView::keyPressEvent(QKeyEvent *event) {
    QScrollBar *const bar = verticalScrollBar();
    if (bar->maximum() == 0) return event->ignore(); // for the page around it
    if (event->key() == Qt::Key_Home) return bar->triggerAction(QScrollBar::SliderToMinimum);
    if (event->key() == Qt::Key_End) return bar->triggerAction(QScrollBar::SliderToMaximum);
    const bool isHeld = event->isAutoRepeat(); // a button takes only the first one
    if (event->key() != Qt::Key_Space || isHeld) return QScrollArea::keyPressEvent(event);
    const bool isUp = event->modifiers() & Qt::ShiftModifier;
    bar->triggerAction(isUp ? QScrollBar::SliderPageStepSub : QScrollBar::SliderPageStepAdd);
}

QSize ScrollView::sizeHint() const { return widget() ? widget()->sizeHint() : QSize(); }

QSize ScrollView::minimumSizeHint() const {
    return {widget() ? widget()->minimumSizeHint().width() : 0, std::min(48, sizeHint().height())};
}

int ScrollView::heightForWidth(int width) const {
    if (!widget()) return 0;
    return widget()->hasHeightForWidth() ? widget()->heightForWidth(width) : widget()->sizeHint().height();
}

bool ScrollView::eventFilter(QObject *object, QEvent *event) {
    if (object == widget() && event->type() == QEvent::LayoutRequest) updateGeometry();
    return QScrollArea::eventFilter(object, event);
}

QScrollArea *scrollAreaAround(const QWidget *widget) {
    for (QWidget *each = widget->parentWidget(); each; each = each->parentWidget())
        if (auto *area = qobject_cast<QScrollArea *>(each)) return area;
    return nullptr;
}

bool isScrolledPast(const QWidget *widget) { return !widget->underMouse() && scrollAreaAround(widget); }

#include "moc_scroll_view.cpp"
