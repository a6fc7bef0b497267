#pragma once
// Writes a delta as the HTML that is stored and mailed: styles stand in the elements, since mail programs drop classes.
#include "features/shared/domain/delta.h"

QString htmlOf(const Delta &delta); // an empty document is an empty text

// Text as HTML shows it unchanged: escaped, and with every blank that HTML would drop made a hard one.
QString escapedText(QStringView text, bool startsLine = true, bool endsLine = true);
