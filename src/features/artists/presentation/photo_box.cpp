#include "features/artists/presentation/photo_box.h"

#include "core/theme/app_style.h"
#include "core/theme/measures.h"
#include "core/theme/motion.h"
#include "core/theme/paint.h"
#include "core/widgets/button.h"
#include "core/widgets/tool_tip.h"

#include <QEvent>

PhotoBox::PhotoBox(Scope &scope, const QString &address, QWidget *parent)
    : QAbstractButton(parent),
      picture(scope, this),
      removal(new IconButton(AppIcon::close, "Remove photo",
                             {.background = &AppTheme::error,
                              .foreground = QColor(Qt::white),
                              .padding = QSize(4, 4),
                              .iconSize = 14,
                              .minimumHeight = ButtonHeight::inText},
                             this)) {
    setFixedSize(80, 108);
    setCursor(Qt::PointingHandCursor);
    setAttribute(Qt::WA_Hover);
    setFocusPolicy(Qt::StrongFocus);
    setProperty(cornerRadiusProperty, Radius::large);
    setPlainToolTip(this, "Choose a photo");
    setAccessibleName("Photo");
    removal->setFixedSize(22, 22);
    removal->installEventFilter(this);
    connect(removal, &Button::clicked, this, [this] {
        setFocus();
        setAddress({});
    });
    setAddress(address);
}

void PhotoBox::setAddress(const QString &address) {
    picture.setAddress(address);
    react();
}

void PhotoBox::setUploading(bool on) {
    isUploading = on;
    react();
}

void PhotoBox::react() {
    const bool isNear = underMouse() || hasFocus() || removal->hasFocus();
    removal->setVisible(isNear && !isUploading && !address().isEmpty());
    update();
}

bool PhotoBox::event(QEvent *event) {
    const bool handled = QAbstractButton::event(event);
    constexpr std::array moves{QEvent::Enter, QEvent::Leave, QEvent::FocusIn, QEvent::FocusOut};
    if (std::ranges::find(moves, event->type()) != moves.end()) react();
    return handled;
}

bool PhotoBox::eventFilter(QObject *, QEvent *event) {
    if (event->type() == QEvent::FocusIn || event->type() == QEvent::FocusOut) react();
    return false;
}

void PhotoBox::resizeEvent(QResizeEvent *) { removal->move(width() - 4 - removal->width(), 4); }

void PhotoBox::paintEvent(QPaintEvent *) {
    const AppTheme &theme = AppTheme::current();
    const QRectF box = rect();
    const auto middle = [&box](double side, double lift = 0) {
        return QRectF(box.center() - QPointF(side / 2, side / 2 + lift), QSizeF(side, side));
    };
    const bool isVeiled = underMouse() || isUploading;
    QPainter painter(this);
    paintBox(painter, box, {.fill = theme.inputFill, .radius = Radius::large});
    if (picture.isThere()) {
        picture.paint(painter, box, Radius::large);
    } else if (!isVeiled) {
        paintIcon(painter, AppIcon::image, middle(26, 10), theme.hint);
        paintText(painter, box.adjusted(0, 34, 0, 0), "Photo", {.size = 12, .weight = 500, .color = theme.hint});
    }
    if (isVeiled) {
        paintBox(painter, box, {.fill = withOpacity(Qt::black, 0.5), .radius = Radius::large});
        if (isUploading)
            paintSpinner(painter, middle(22), Qt::white, turningPhase(this));
        else
            paintIcon(painter, AppIcon::image, middle(24), Qt::white);
    }
    paintBox(painter, box, {.border = theme.divider, .radius = Radius::large});
}
