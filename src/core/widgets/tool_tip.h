#pragma once
// Every tool tip is set here. It shows its text letter by letter, so that a name with markup in it opens no file, and
// a long one leaves most of the screen free.
//     setPlainToolTip(badge, tour.name);
#include <QString>

class QAction;
class QHelpEvent;
class QRect;
class QWidget;
struct TextStyle;

void setPlainToolTip(QWidget *widget, const QString &text);
void setPlainToolTip(QAction *action, const QString &text);
void nameControl(QWidget *control, const QString &name); // one without text: its tool tip and what a screen reader says

// For a part of a widget, which it covers; it goes when the pointer leaves that.
void showToolTip(const QHelpEvent &event, const QString &text, QWidget *widget, const QRect &part);

// For one line that was painted into a part of a widget: the whole text, where it didn't fit.
void tellCutText(const QHelpEvent &event, const QString &text, const TextStyle &style, QWidget *widget,
                 const QRect &part);
