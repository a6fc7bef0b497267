#include "core/widgets/button.h"

#include "core/widgets/tool_tip.h"

#include <QHelpEvent>
#include <QRegularExpression>

namespace {

// Where the text of a button is cut, its tool tip tells it whole.
class CutTexts : public QObject {
protected:
    bool eventFilter(QObject *object, QEvent *event) override {
        if (event->type() != QEvent::ToolTip) return false;
        auto *button = static_cast<Button *>(object);
        if (!button->toolTip().isEmpty() || button->width() >= button->sizeHint().width()) return false;
        static const QRegularExpression mnemonic("&(?!&)");
        showToolTip(*static_cast<QHelpEvent *>(event), button->text().remove(mnemonic), button, button->rect());
        return true;
    }
};

} // namespace

Button::Button(const QString &text, ButtonLook look, QWidget *parent) : QPushButton(text, parent), wanted(look) {
    static CutTexts cutTexts;
    installEventFilter(&cutTexts);
}

void Button::setLook(ButtonLook look) {
    if (look == wanted) return;
    wanted = look;
    QPushButton::setIcon(QPushButton::icon()); // Qt forgets the size of before only with its own properties
    update();
}

void Button::setIcon(std::optional<AppIcon> icon) {
    ButtonLook changed = wanted;
    changed.icon = icon;
    setLook(changed);
}

void Button::setBusy(bool on) {
    busy = on;
    update();
}

Task<> Button::busyWhile(Task<> work) {
    setBusy(true);
    co_await work.finish();
    setBusy(false);
    co_await work; // passes a failure on
}

void Button::keyPressEvent(QKeyEvent *event) {
    const bool enter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    if (busy && (enter || event->key() == Qt::Key_Space)) return event->accept();
    if (enter) return event->isAutoRepeat() ? event->accept() : click(); // a held key presses once
    QPushButton::keyPressEvent(event);
}

void Button::mousePressEvent(QMouseEvent *event) {
    if (busy) return event->accept(); // it isn't meant for the card behind
    QPushButton::mousePressEvent(event);
}

void Button::changeEvent(QEvent *event) {
    QPushButton::changeEvent(event);
    if (event->type() == QEvent::EnabledChange) setCursor(isEnabled() ? Qt::PointingHandCursor : Qt::ArrowCursor);
}

bool Button::hitButton(const QPoint &position) const { return !busy && QPushButton::hitButton(position); }

IconButton::IconButton(AppIcon icon, const QString &toolTip, ButtonLook look, QWidget *parent)
    : Button({}, {}, parent) {
    look.kind = ButtonKind::icon;
    look.icon = icon;
    setLook(look);
    nameControl(this, toolTip);
}

#include "moc_button.cpp"
