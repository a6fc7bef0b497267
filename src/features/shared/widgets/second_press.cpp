#include "features/shared/widgets/second_press.h"

#include "core/widgets/tab_order.h"

#include <QApplication>
#include <QKeyEvent>
#include <QLineEdit>
#include <QTimer>

namespace {

bool isTyped(const QKeyEvent &key) { // a blank, or a new line
    const QWidget *field = QApplication::focusWidget();
    return field && isTypedIn(field) && (key.key() == Qt::Key_Space || !qobject_cast<const QLineEdit *>(field));
}

class SecondPressStopper : public QObject {
public:
    explicit SecondPressStopper(QWidget *window) : QObject(window) {
        qApp->installEventFilter(this);
        QTimer::singleShot(QApplication::doubleClickInterval(), this, &QObject::deleteLater);
    }
    bool eventFilter(QObject *, QEvent *event) override {
        if (event->type() == QEvent::MouseButtonDblClick) return true;
        if (event->type() == QEvent::MouseButtonPress) isByKey = false;
        if (event->type() != QEvent::KeyPress || !isByKey) return false;
        const auto &key = static_cast<const QKeyEvent &>(*event);
        isByKey = doesPress(key); // whoever goes on with another key or the pointer has seen it
        return isByKey && !isTyped(key);
    }

private:
    bool isByKey = hasPressedByKey();
};

} // namespace

void stopSecondPress(QWidget *window) { new SecondPressStopper(window); }
