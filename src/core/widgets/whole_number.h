#pragma once

class QLineEdit;

// Takes nothing but a whole number. Digits of other scripts turn into 0 to 9 as they are typed or pasted.
void keepToWholeNumber(QLineEdit *field, int mostDigits);
