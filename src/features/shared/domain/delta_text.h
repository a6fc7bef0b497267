#pragma once
// Formatted text in plain letters: items behind a dash, quotes behind ">", and where a link leads beside its text.
#include "features/shared/domain/delta.h"

QString plainText(const Delta &delta);
// What stands before each line: "1. " before a numbered item, the bullet before others, nothing before the rest.
QStringList itemMarks(const Delta &delta, const QString &bullet);
QString stripHtml(const QString &text); // one without markup stays as it is
