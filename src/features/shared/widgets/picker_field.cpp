#include "features/shared/widgets/picker_field.h"

#include <QKeyEvent>

PickerField::PickerField(TextFieldSpec spec, QWidget *parent) : TextField(std::move(spec), parent) {
    lineEdit()->setReadOnly(true);
    lineEdit()->setCursor(Qt::PointingHandCursor);
    lineEdit()->setContextMenuPolicy(Qt::NoContextMenu);
    setCursor(Qt::PointingHandCursor);
}

void PickerField::setReadOnly(bool on) { isOpen = !on; }

bool PickerField::eventFilter(QObject *object, QEvent *event) {
    const auto isPress = [event] {
        if (event->type() == QEvent::MouseButtonRelease)
            return static_cast<QMouseEvent *>(event)->button() == Qt::LeftButton;
        if (event->type() != QEvent::KeyPress) return false;
        const int key = static_cast<QKeyEvent *>(event)->key();
        return key == Qt::Key_Return || key == Qt::Key_Enter || key == Qt::Key_Space;
    };
    if (!isOpen || !isPress()) return TextField::eventFilter(object, event);
    Q_EMIT pressed();
    return true;
}

#include "moc_picker_field.cpp"
