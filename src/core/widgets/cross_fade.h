#pragma once

class QWidget;

// Call it before the window changes: a picture of what it shows now fades out over what it shows then.
void crossFade(QWidget *window, int milliseconds = 200);
