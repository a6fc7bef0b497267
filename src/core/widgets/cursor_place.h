#pragma once
#include <QString>

// Where the cursor stands among the same words when others have written around them.
int placeIn(const QString &now, const QString &before, int cursor);
