#include "core/widgets/accessible_role.h"

#include <QAccessibleWidget>
#include <QLabel>

namespace {

constexpr char roleProperty[] = "accessibleRole";

class NamedWidget : public QAccessibleWidget {
public:
    using QAccessibleWidget::QAccessibleWidget;

    QString text(QAccessible::Text kind) const override {
        const QString own = QAccessibleWidget::text(kind);
        if (kind != QAccessible::Name || !own.isEmpty()) return own;
        for (const auto *label : widget()->findChildren<QLabel *>())
            if (!label->text().isEmpty()) return label->text();
        return {};
    }
    QAccessible::State state() const override {
        QAccessible::State state = QAccessibleWidget::state();
        state.modal = role() == QAccessible::Dialog; // ours lie over their window and keep the focus
        return state;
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
}
