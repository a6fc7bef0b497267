#pragma once
// Tells in whose workspace the user works, and switches to another.
#include "core/async/task.h"
#include "core/state/scope.h"

#include <QAbstractButton>
#include <QVariantAnimation>

class GuestToggleButton : public QAbstractButton {
public:
    explicit GuestToggleButton(Scope &scope, QWidget *parent = nullptr);
    QSize sizeHint() const override;

protected:
    void paintEvent(QPaintEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    void show(bool isGuest);
    Task<> chooseAccount();

    Scope &scope;
    bool isGuest = false;
    QVariantAnimation unfold; // of the word "Guest", from 0 to 1
};
