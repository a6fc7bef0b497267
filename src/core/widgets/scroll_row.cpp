#include "core/widgets/scroll_row.h"

#include "core/theme/app_style.h"
#include "core/theme/measures.h"
#include "core/theme/motion.h"
#include "core/theme/paint.h"

#include <QAbstractButton>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QPropertyAnimation>
#include <QScrollBar>

namespace {

constexpr int endWidth = 36;

// The row fades out below it.
class EndButton : public QAbstractButton {
public:
    EndButton(Qt::ArrowType direction, ThemeColor ground, QWidget *parent)
        : QAbstractButton(parent), direction(direction), ground(ground) {
        setFocusPolicy(Qt::NoFocus);
        setCursor(Qt::PointingHandCursor);
        setAccessibleName(direction == Qt::LeftArrow ? "Scroll back" : "Scroll on");
    }

protected:
    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        const bool atLeft = direction == Qt::LeftArrow;
        QLinearGradient fade(atLeft ? rect().topRight() : rect().topLeft(),
                             atLeft ? rect().topLeft() : rect().topRight());
        fade.setColorAt(0, withOpacity(ground, 0));
        fade.setColorAt(0.5, ground);
        painter.fillRect(rect(), fade);
        const double side = 18, left = atLeft ? 0 : width() - side;
        paintChevron(painter, {left, (height() - side) / 2, side, side}, direction, AppTheme::current().hint);
    }

private:
    Qt::ArrowType direction;
    ThemeColor ground;
};

class Divider : public QWidget {
public:
    Divider() { setFixedSize(Space::l, Space::xl); }

protected:
    void paintEvent(QPaintEvent *) override {
        QPainter(this).fillRect(width() / 2, 0, 1, height(), AppTheme::current().divider);
    }
};

} // namespace

ScrollRow::ScrollRow(ThemeColor ground, QWidget *parent)
    : QScrollArea(parent),
      back(new EndButton(Qt::LeftArrow, ground, this)),
      on(new EndButton(Qt::RightArrow, ground, this)) {
    setFrameShape(NoFrame);
    setFocusPolicy(Qt::NoFocus);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    setWidgetResizable(true);
    auto *content = new QWidget;
    row = new QHBoxLayout(content);
    row->addStretch();
    setWidget(content);
    content->setAutoFillBackground(false);
    viewport()->setAutoFillBackground(false);

    connect(horizontalScrollBar(), &QScrollBar::valueChanged, this, &ScrollRow::showEnds);
    connect(horizontalScrollBar(), &QScrollBar::rangeChanged, this, &ScrollRow::showEnds);
    const auto scroll = [this](int direction) {
        auto *slide = new QPropertyAnimation(horizontalScrollBar(), "value", this);
        slide->setDuration(motion(200));
        slide->setEndValue(horizontalScrollBar()->value() + direction * (width() - 2 * endWidth));
        slide->setEasingCurve(QEasingCurve::OutCubic);
        slide->start(QAbstractAnimation::DeleteWhenStopped);
    };
    connect(back, &QAbstractButton::clicked, this, [=] { scroll(-1); });
    connect(on, &QAbstractButton::clicked, this, [=] { scroll(1); });
    showEnds();
}

void ScrollRow::add(QWidget *control) {
    row->insertWidget(row->count() - 1, control);
    control->installEventFilter(this);
    control->setProperty(ringDistanceProperty, 0); // the row is no higher than its controls
    controls.append(control);
    chooseTabStop();
}

void ScrollRow::addDivider() { row->insertWidget(row->count() - 1, new Divider); }

void ScrollRow::addView(QWidget *view, int stretch) { row->insertWidget(row->count() - 1, view, stretch); }

void ScrollRow::setSpacing(int pixels) { row->setSpacing(pixels); }

void ScrollRow::chooseTabStop() {
    bool found = false;
    for (QWidget *control : controls) {
        const bool isStop = !found && control->isEnabledTo(this);
        control->setFocusPolicy(isStop ? Qt::TabFocus : Qt::NoFocus);
        found |= isStop;
    }
}

QSize ScrollRow::sizeHint() const { return widget()->sizeHint(); }

QSize ScrollRow::minimumSizeHint() const { return {3 * endWidth, widget()->sizeHint().height()}; }

bool ScrollRow::eventFilter(QObject *object, QEvent *event) {
    auto *control = qobject_cast<QWidget *>(object);
    if (event->type() == QEvent::EnabledChange && controls.contains(control)) chooseTabStop();
    if (event->type() != QEvent::KeyPress || !controls.contains(control))
        return QScrollArea::eventFilter(object, event);
    const int key = static_cast<QKeyEvent *>(event)->key();
    if (key != Qt::Key_Left && key != Qt::Key_Right) return false;
    moveFocus(control, key == Qt::Key_Left ? -1 : 1);
    return true;
}

void ScrollRow::moveFocus(QWidget *from, int step) {
    for (qsizetype i = controls.indexOf(from) + step; i >= 0 && i < controls.size(); i += step) {
        if (!controls[i]->isEnabled() || controls[i]->isHidden()) continue;
        controls[i]->setFocus(step < 0 ? Qt::BacktabFocusReason : Qt::TabFocusReason);
        ensureWidgetVisible(controls[i], endWidth, 0);
        return;
    }
}

void ScrollRow::resizeEvent(QResizeEvent *event) {
    QScrollArea::resizeEvent(event);
    back->setGeometry(0, 0, endWidth, height());
    on->setGeometry(width() - endWidth, 0, endWidth, height());
    showEnds();
}

void ScrollRow::wheelEvent(QWheelEvent *event) {
    QScrollBar *bar = horizontalScrollBar();
    const QPoint delta = event->angleDelta();
    const int before = bar->value();
    bar->setValue(before - (std::abs(delta.x()) > std::abs(delta.y()) ? delta.x() : delta.y()) / 2);
    event->setAccepted(bar->value() != before); // at its end the page goes on
}

void ScrollRow::showEnds() {
    const QScrollBar *bar = horizontalScrollBar();
    back->setVisible(bar->value() > bar->minimum());
    on->setVisible(bar->value() < bar->maximum());
    back->raise();
    on->raise();
}
