#pragma once
// A box that hangs below the control it belongs to, above all else in its window, and moves with it. Where there is no
// room below it opens above. It closes by itself at a click elsewhere; the focus stays where it is.
#include "core/theme/app_theme.h"

#include <QPointer>
#include <QWidget>

struct PopupOptions {
    int gap = 4;
    int maxHeight = 300;
    ThemeColor background = &AppTheme::card;
    ThemeColor border = &AppTheme::divider;
    bool joined = false; // with the control into one box
    int minimumWidth = 0;
};

class AnchoredPopup : public QWidget {
    Q_OBJECT
public:
    AnchoredPopup(QWidget *anchor, QWidget *content, PopupOptions options = {});
    ~AnchoredPopup() override;

    bool opensAbove() const { return above; }
    void place();
    void end();

Q_SIGNALS:
    void closed(); // it goes

protected:
    bool eventFilter(QObject *object, QEvent *event) override;
    bool event(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    bool holds(const QWidget *widget) const; // itself, in its control, or in a popup of one of its own controls

    QPointer<QWidget> anchor;
    PopupOptions options;
    bool above = false, over = false;
};
