#pragma once
// Formatted text in plain letters: items behind a dash, quotes behind ">", and where a link leads beside its text.
#include "features/shared/domain/delta.h"

QString plainText(const Delta &delta);
QString stripHtml(const QString &text); // one without markup stays as it is
