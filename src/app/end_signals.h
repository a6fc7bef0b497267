#pragma once

class VelquarinApp;

// Ctrl+C in the terminal and the end of the desktop's session close the window as its close button does. A second
// signal ends the program at once.
void closeOnSignals(VelquarinApp *window);
