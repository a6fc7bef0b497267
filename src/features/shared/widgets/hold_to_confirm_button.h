#pragma once
// Confirms only after it has been held down for 2 seconds, by pointer or keyboard.
#include <QAbstractButton>
#include <QTimer>
#include <QVariantAnimation>

class HoldToConfirmButton : public QAbstractButton {
    Q_OBJECT
public:
    explicit HoldToConfirmButton(const QString &label, QWidget *parent = nullptr);
    QSize sizeHint() const override;

Q_SIGNALS:
    void confirmed();

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void keyReleaseEvent(QKeyEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;

private:
    double progress() const { return hold.currentValue().toDouble(); }
    void startHolding();
    void stopHolding();
    void release(); // with a hint when it was too early

    QVariantAnimation hold;
    QTimer keyRelease; // the repeats of a held key come as releases, too, each followed by a press
    bool held = false;
};
