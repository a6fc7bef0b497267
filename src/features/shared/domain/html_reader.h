#pragma once
// Reads any HTML as the lines and formats that the template editor knows.
#include "features/shared/domain/delta.h"

// At least one line. A page that is too large or too deep loses its formats, and the text is the plain one, where that is
// known.
Delta readHtml(const QString &html, const QString &plain = {});
