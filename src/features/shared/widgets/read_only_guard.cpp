#include "features/shared/widgets/read_only_guard.h"

#include "core/widgets/tab_order.h"

#include <QAbstractScrollArea>
#include <QChildEvent>
#include <QPushButton>
#include <QScrollBar>
#include <QVBoxLayout>
#include <QWheelEvent>

namespace {

// What a guarded widget had, kept with it until it is released.
constexpr char focusPolicyBefore[] = "focusPolicyBeforeGuard";
constexpr char defaultBefore[] = "defaultBeforeGuard";

bool insideActiveGuard(const QWidget *widget) {
    for (; widget; widget = widget->parentWidget())
        if (const auto *guard = dynamic_cast<const ReadOnlyGuard *>(widget); guard && guard->isReadOnly()) return true;
    return false;
}

} // namespace

ReadOnlyGuard::ReadOnlyGuard(QWidget *child, bool readOnly, QWidget *parent) : QWidget(parent), child(child) {
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(child);
    setSizePolicy(child->sizePolicy());
    setReadOnly(readOnly);
}

void ReadOnlyGuard::setReadOnly(bool on) {
    if (readOnly == on) return;
    readOnly = on;
    if (on && focusWidget() && focusWidget()->hasFocus()) restFocus(focusWidget(), this);
    child->setAttribute(Qt::WA_TransparentForMouseEvents, on);
    setContextMenuPolicy(on ? Qt::PreventContextMenu : Qt::DefaultContextMenu);
    if (on)
        setCursor(Qt::ArrowCursor);
    else
        unsetCursor();
    forEach(on ? &ReadOnlyGuard::hold : &ReadOnlyGuard::release, child);
}

void ReadOnlyGuard::forEach(void (ReadOnlyGuard::*action)(QWidget *), QWidget *branch) {
    (this->*action)(branch);
    for (auto *widget : branch->findChildren<QWidget *>()) (this->*action)(widget);
}

void ReadOnlyGuard::hold(QWidget *guarded) {
    guarded->installEventFilter(this);
    if (guarded->focusPolicy() != Qt::NoFocus) {
        guarded->setProperty(focusPolicyBefore, int(guarded->focusPolicy()));
        guarded->setFocusPolicy(Qt::NoFocus);
    }
    if (auto *button = qobject_cast<QPushButton *>(guarded); button && button->autoDefault()) {
        button->setProperty(defaultBefore,
                            button->isDefault()); // Enter anywhere in a dialog presses its default button
        button->setAutoDefault(false);
        button->setDefault(false);
    }
}

void ReadOnlyGuard::release(QWidget *guarded) {
    guarded->removeEventFilter(this);
    if (insideActiveGuard(guarded)) return;
    if (const QVariant policy = guarded->property(focusPolicyBefore); policy.isValid()) {
        guarded->setFocusPolicy(Qt::FocusPolicy(policy.toInt()));
        guarded->setProperty(focusPolicyBefore, {});
    }
    if (const QVariant wasDefault = guarded->property(defaultBefore); wasDefault.isValid()) {
        auto *button = static_cast<QPushButton *>(guarded);
        button->setAutoDefault(true);
        button->setDefault(wasDefault.toBool());
        button->setProperty(defaultBefore, {});
    }
}

bool ReadOnlyGuard::eventFilter(QObject *, QEvent *event) {
    switch (event->type()) {
    case QEvent::ChildAdded:
    case QEvent::ChildPolished:
        if (auto *added = qobject_cast<QWidget *>(static_cast<QChildEvent *>(event)->child()))
            forEach(&ReadOnlyGuard::hold, added);
        return false;
    case QEvent::KeyPress:
    case QEvent::KeyRelease:
    case QEvent::ShortcutOverride:
        event->ignore(); // the widgets around the guard still get it: Tab leaves, Escape closes
        return true;
    case QEvent::Shortcut:
    case QEvent::InputMethod:
        return true;
    default:
        return false;
    }
}

bool ReadOnlyGuard::event(QEvent *event) {
    if (!readOnly) return QWidget::event(event);
    switch (event->type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseButtonDblClick:
    case QEvent::MouseMove:
        event->accept();
        return true;
    case QEvent::Wheel:
        scroll(static_cast<QWheelEvent *>(event));
        return true;
    default:
        return QWidget::event(event);
    }
}

void ReadOnlyGuard::scroll(QWheelEvent *event) {
    event->ignore(); // what cannot scroll here scrolls the page around it
    const QPoint place = child->mapFrom(this, event->position().toPoint());
    for (QWidget *widget = child->childAt(place); widget && widget != this; widget = widget->parentWidget()) {
        auto *area = qobject_cast<QAbstractScrollArea *>(widget);
        if (!area) continue;
        const bool sideways = std::abs(event->angleDelta().x()) > std::abs(event->angleDelta().y());
        auto *bar = sideways ? area->horizontalScrollBar() : area->verticalScrollBar();
        QCoreApplication::sendEvent(bar, event);
        if (event->isAccepted()) return;
    }
}
