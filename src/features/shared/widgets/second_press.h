#pragma once

class QWidget;

// The second Enter or Space that opens or closes something isn't meant for what has the focus then. A second click never
// reaches what has come to lie in its place.
void stopSecondPress(QWidget *window);

// The same button lies there, but it is for another page or question now.
void stopSecondClick();
