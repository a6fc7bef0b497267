#pragma once
// The pieces that AppStyle is made of, one .cpp for each family of controls.
#include <QStyleOption>

class QFocusFrame;
class QPainter;
class QWidget;

// buttons
void paintPushButton(const QStyleOptionButton &option, QPainter &painter, const QWidget *widget);
QSize pushButtonSize(const QStyleOptionButton &option, const QWidget *widget);
void paintToolButton(const QStyleOption &option, QPainter &painter);
void paintCheckMark(const QStyleOption &option, QPainter &painter);
void paintRadioMark(const QStyleOption &option, QPainter &painter);
int ringDistance(const QFocusFrame &ring);
void paintFocusRing(const QStyleOption &option, QPainter &painter, const QWidget *frame);

// fields
void paintField(const QStyleOption &option, QPainter &painter);
void paintCombo(const QStyleOptionComboBox &option, QPainter &painter);
void paintSpinBox(const QStyleOptionSpinBox &option, QPainter &painter, const QRect &up, const QRect &down);

// menus, tabs and lists
void paintMenuPanel(const QStyleOption &option, QPainter &painter);
void paintMenuItem(const QStyleOptionMenuItem &option, QPainter &painter, bool isDestructive);
QSize menuItemSize(const QStyleOptionMenuItem &option);
inline constexpr int toolTipRadius = 6;
void paintToolTip(const QStyleOption &option, QPainter &painter);
QRegion roundRegion(const QRect &box, int radius); // every pixel that a round box touches
void paintTab(const QStyleOptionTab &option, QPainter &painter);
QSize tabSize(const QStyleOptionTab &option);
void paintRow(const QStyleOptionViewItem &option, QPainter &painter);
void paintHeader(const QStyleOptionHeader &option, QPainter &painter);

// bars
void paintScrollBar(const QStyleOptionSlider &option, QPainter &painter, QRect slider, bool isMovedByKeys);
void paintSlider(const QStyleOptionSlider &option, QPainter &painter, QRect groove, QRect handle);
void paintProgress(const QStyleOptionProgressBar &option, QPainter &painter, const QWidget *widget);
