#pragma once
// Reads any HTML as the lines and formats that the template editor knows.
#include "features/shared/domain/delta.h"

#include <QHash>

using ItemNumbers = QHash<qsizetype, QString>; // as the page has them before its items, by line: "2.", "(b)", "1.1"

// At least one line. A page that is too large or too deep loses its formats, and the text is the plain one, where that is
// known.
Delta readHtml(const QString &html, const QString &plain = {}, ItemNumbers *numbers = nullptr);
