#include "core/widgets/floating_button.h"

#include "core/theme/app_styles.h"
#include "core/theme/motion.h"
#include "core/theme/shadow.h"

#include <QApplication>
#include <QEvent>
#include <QPainter>

namespace {

constexpr int side = 44, shadowRoom = 32;

class Shadow : public QWidget {
public:
    explicit Shadow(QWidget *page) : QWidget(page) { setAttribute(Qt::WA_TransparentForMouseEvents); }

protected:
    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        const QRectF box = QRectF(rect()).adjusted(shadowRoom, shadowRoom, -shadowRoom, -shadowRoom);
        for (const BoxShadow &each : AppStyles::shadowMedium()) paintShadow(painter, box, side / 2.0, each);
    }
};

} // namespace

FloatingButton::FloatingButton(AppIcon icon, const QString &toolTip, QWidget *page)
    : IconButton(
          icon, toolTip,
          {.background = &AppTheme::primary, .foreground = &AppTheme::onPrimary, .radius = side / 2, .iconSize = 24},
          page),
      shadow(new Shadow(page)) {
    setFixedSize(side, side);
    shadow->resize(side + 2 * shadowRoom, side + 2 * shadowRoom);
    setVisible(false);
    page->installEventFilter(this);
    slide.setStartValue(0.0);
    slide.setEndValue(1.0);
    slide.setDirection(QAbstractAnimation::Backward);
    slide.setEasingCurve(QEasingCurve::OutCubic);
    connect(&slide, &QVariantAnimation::valueChanged, this, &FloatingButton::place);
    connect(qApp, &QApplication::focusChanged, this, [this] { comeLast(); });
    connect(&slide, &QVariantAnimation::finished, this,
            [this] { setVisible(slide.direction() == QAbstractAnimation::Forward); });
}

FloatingButton::~FloatingButton() { qApp->disconnect(this); } // the focus moves once more while it goes

void FloatingButton::setDistance(int pixels, int heightBelow) {
    distance = pixels;
    below = heightBelow;
    place();
}

void FloatingButton::setShown(bool shown) {
    const auto direction = shown ? QAbstractAnimation::Forward : QAbstractAnimation::Backward;
    if (slide.direction() == direction) return;
    slide.setDirection(direction);
    slide.setDuration(motion(300));
    shadow->raise();
    raise();
    setVisible(true);
    slide.start();
}

void FloatingButton::setVisible(bool visible) {
    IconButton::setVisible(visible);
    shadow->setVisible(visible);
}

void FloatingButton::place() {
    const QWidget *page = parentWidget();
    const int beyond = int(std::lround((1 - slide.currentValue().toDouble()) * (side + distance)));
    move(page->width() - distance - side + beyond, page->height() - below - distance - side);
    shadow->move(pos() - QPoint(shadowRoom, shadowRoom));
}

// In the Tab key's way, which begins at the window: what came on the page later stands behind it there.
void FloatingButton::comeLast() {
    if (!isVisible()) return;
    bool isAtEnd = false;
    for (QWidget *each = previousInFocusChain(); each != this; each = each->previousInFocusChain()) {
        isAtEnd |= each->isWindow();
        if (isAtEnd && parentWidget()->isAncestorOf(each) && !each->focusProxy()) return setTabOrder(each, this);
    }
}

bool FloatingButton::eventFilter(QObject *object, QEvent *event) {
    if (object == parentWidget() && event->type() == QEvent::Resize) place();
    return IconButton::eventFilter(object, event);
}

#include "moc_floating_button.cpp"
