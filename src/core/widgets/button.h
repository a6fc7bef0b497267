#pragma once
// The button of every screen, painted by the application's style. One filled button says what a screen or a dialog is
// for, outlined ones stand beside it; IconButton shows only an icon, HoldToConfirmButton is held to delete for good.
//     auto *save = new Button("Save", {.kind = ButtonKind::filled, .minimumHeight = ButtonHeight::bar});
//     connect(save, &Button::clicked, this, &Page::save);
#include "core/async/task.h"
#include "core/theme/button_style.h"
#include "core/theme/measures.h"

#include <QPushButton>

class Button : public QPushButton {
    Q_OBJECT
public:
    explicit Button(const QString &text, ButtonLook look = {}, QWidget *parent = nullptr);

    const ButtonLook &look() const { return wanted; }
    void setLook(ButtonLook look);
    void setIcon(std::optional<AppIcon> icon);

    // Shows a spinner and takes no clicks. An action that waits gives its task, so that a second click starts no second
    // one.
    bool isBusy() const { return busy; }
    void setBusy(bool on);
    Task<> busyWhile(Task<> work);

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void changeEvent(QEvent *event) override;
    bool hitButton(const QPoint &position) const override;

private:
    ButtonLook wanted;
    bool busy = false;
};

// A button that shows only an icon; the text is its tooltip and what a screen reader says.
class IconButton : public Button {
    Q_OBJECT
public:
    IconButton(AppIcon icon, const QString &toolTip, ButtonLook look = {}, QWidget *parent = nullptr);
};
