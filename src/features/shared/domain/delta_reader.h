#pragma once
// Reads a stored template, which is plain text, plain text with **bold** marks, or HTML; also what other programs
// paste.
#include "features/shared/domain/delta.h"

bool hasMarkup(const QString &text);         // "<p>Hi</p>", not "Jo <jo@band.example>"
bool hasParagraphElement(QStringView text);  // "<p>Hi</p>", not "Hi<br>"
QString preprocessText(const QString &text); // any of the three forms as HTML
Delta readStored(const QString &text);
// Without the colours and local pictures of the page it came from. The same as plain text still has the blanks at its
// ends. A clause that doesn't fill a line of its own has no number.
Delta readPasted(const QString &html, const QString &plain = {}, bool fillsLine = true);
