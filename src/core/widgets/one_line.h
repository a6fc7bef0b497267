#pragma once

class QLineEdit;

// Text of several lines that is pasted into a field becomes one: its breaks turn into blanks, and go at the end.
void keepInOneLine(QLineEdit *field);
