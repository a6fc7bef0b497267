#pragma once
// Movement on the screen. All of it stands still when the platform asks for no animations.

class QPainter;
class QRectF;
class QColor;
class QWidget;

bool movesAllowed();
int motion(int milliseconds);               // how long a movement lasts: as given, or not at all
double turningPhase(const QWidget *widget); // 0 to 1, once a second; paints the widget again for the next picture
void paintSpinner(QPainter &painter, const QRectF &box, const QColor &color, double phase);
