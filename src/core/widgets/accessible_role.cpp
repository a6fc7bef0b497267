#include "core/widgets/accessible_role.h"

#include <QAccessibleWidget>
#include <QLabel>

namespace {

constexpr char roleProperty[] = "accessibleRole";

bool isGroup(const QWidget *widget) {
    const int role = widget->property(roleProperty).toInt();
    return role == QAccessible::Grouping || role == QAccessible::Dialog;
}

QString nameOf(QWidget *widget) { return QAccessible::queryAccessibleInterface(widget)->text(QAccessible::Name); }

class NamedWidget : public QAccessibleWidget {
public:
    using QAccessibleWidget::QAccessibleWidget;

    QString text(QAccessible::Text kind) const override {
        const QString own = QAccessibleWidget::text(kind);
        if (kind != QAccessible::Name || !own.isEmpty()) return own;
        QList<QLabel *> labels = widget()->findChildren<QLabel *>();
        labels.removeIf([this](const QLabel *each) { return each->text().isEmpty() || !each->isVisibleTo(widget()); });
        if (labels.isEmpty()) return {};
        if (QAccessibleWidget::role() != QAccessible::Client) return labels.first()->text();
        const auto height = [this](const QLabel *label) { return label->mapTo(widget(), QPoint()).y(); };
        return (*std::ranges::min_element(labels, {}, height))->text(); // the heading of a page may have come last
    }
    QAccessible::Role role() const override {
        const QAccessible::Role own = QAccessibleWidget::role();
        return own == QAccessible::Grouping && saysNothingNew() ? QAccessible::Client : own; // readers skip that
    }
    QAccessible::State state() const override {
        QAccessible::State state = QAccessibleWidget::state();
        state.modal = QAccessibleWidget::role() == QAccessible::Dialog; // ours lie over their window and keep the focus
        return state;
    }

private:
    // A group is told together with its controls: not when the one around it or its only control is called the same.
    bool saysNothingNew() const {
        const QString name = text(QAccessible::Name);
        QWidget *around = widget()->parentWidget();
        while (around && !isGroup(around)) around = around->parentWidget();
        if (around && nameOf(around) == name) return true;
        QList<QWidget *> controls = widget()->findChildren<QWidget *>();
        controls.removeIf(
            [](const QWidget *each) { return !(each->focusPolicy() & Qt::TabFocus) || each->focusProxy(); });
        return controls.size() == 1 && nameOf(controls.first()).startsWith(name);
    }
};

// The browser engine's objects come here, too. They are of types that the sanitizer can't look up.
__attribute__((no_sanitize("vptr"))) QAccessibleInterface *makeInterface(const QString &, QObject *object) {
    const QVariant role = object->property(roleProperty);
    if (!role.isValid() || !object->isWidgetType()) return nullptr;
    return new NamedWidget(static_cast<QWidget *>(object), QAccessible::Role(role.toInt()));
}

} // namespace

void setAccessibleRole(QWidget *widget, QAccessible::Role role) {
    static const bool isInstalled = (QAccessible::installFactory(&makeInterface), true);
    Q_UNUSED(isInstalled);
    widget->setProperty(roleProperty, int(role));
    if (widget->accessibleName().isEmpty()) return;
    QAccessibleInterface *known = QAccessible::queryAccessibleInterface(widget); // made when it got its name
    QAccessible::deleteAccessibleInterface(QAccessible::uniqueId(known));
}
