#include "features/shared/widgets/app_tap_area.h"

#include "core/theme/app_style.h"
#include "core/theme/paint.h"
#include "core/widgets/accessible_role.h"

#include <QBoxLayout>
#include <QKeyEvent>
#include <QLabel>

AppTapArea::AppTapArea(QWidget *child, TapAreaLook look, QWidget *parent) : QAbstractButton(parent), look(look) {
    (new QVBoxLayout(this))->addWidget(child);
    setFocusPolicy(look.reachedByKeyboard ? Qt::StrongFocus : Qt::ClickFocus);
    if (!look.reachedByKeyboard) setAccessibleRole(this, QAccessible::Grouping); // of the controls in it
    setCursor(look.cursor);
    setProperty(cornerRadiusProperty, look.borderRadius);
    QSizePolicy policy = child->sizePolicy();
    policy.setHeightForWidth(layout()->hasHeightForWidth());
    setSizePolicy(policy);
    const auto *label = qobject_cast<QLabel *>(child);
    if (!label) label = child->findChild<QLabel *>();
    if (label) setAccessibleName(label->text());
}

QSize AppTapArea::sizeHint() const { return layout()->totalSizeHint(); }

bool AppTapArea::event(QEvent *event) {
    if (event->type() == QEvent::EnabledChange) setCursor(isEnabled() ? look.cursor : Qt::ArrowCursor);
    return QAbstractButton::event(event);
}

void AppTapArea::paintEvent(QPaintEvent *) {
    if (!isEnabled() || !(isDown() || underMouse())) return;
    const QColor ink = AppTheme::current().onSurface;
    const QColor tint = isDown() ? look.highlightColor.value_or(withOpacity(ink, 0.08))
                                 : look.hoverColor.value_or(withOpacity(ink, 0.04));
    QPainter painter(this);
    paintBox(painter, rect(), {.fill = tint, .radius = double(look.borderRadius)});
}

void AppTapArea::keyPressEvent(QKeyEvent *event) {
    const bool enter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    if (enter && !event->isAutoRepeat()) return click();
    QAbstractButton::keyPressEvent(event);
}

#include "moc_app_tap_area.cpp"
