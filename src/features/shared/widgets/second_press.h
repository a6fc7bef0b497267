#pragma once

class QWidget;

// The second click, Enter or Space that opens or closes something isn't meant for what lies there then.
void stopSecondPress(QWidget *window);
