#pragma once
#include <QFont>

// The type of all documents: of Helvetica's widths, with Greek, Cyrillic, Hebrew and Arabic letters. Any thread may ask.
QFont documentFont(double pixelSize, bool isBold, bool isItalic);

QFont withSerifs(QFont font); // the type in which documents are read on the screen
