#pragma once
// Wraps an editing control. While read-only, the control looks as ever, but neither pointer nor keyboard reaches it,
// nor what lies behind it; long contents still scroll.
#include <QWidget>

class ReadOnlyGuard : public QWidget {
public:
    explicit ReadOnlyGuard(QWidget *child, bool readOnly = false, QWidget *parent = nullptr);
    void setReadOnly(bool readOnly);
    bool isReadOnly() const { return readOnly; }

    bool eventFilter(QObject *guarded, QEvent *event) override;

protected:
    bool event(QEvent *event) override;

private:
    void hold(QWidget *guarded);
    void release(QWidget *guarded);
    void forEach(void (ReadOnlyGuard::*action)(QWidget *), QWidget *branch);
    void scroll(QWheelEvent *event);

    QWidget *const child;
    bool readOnly = false;
};
