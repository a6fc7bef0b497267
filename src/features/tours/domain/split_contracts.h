#pragma once
// Somebody may sign or send a contract while another changes its text. What was signed or sent stays as it was then, and
// the other text goes on beside it as a contract of its own.
#include "features/tours/domain/tour.h"

// A web service may store other line ends, or accents in two parts.
bool sameWords(const QString &text, const QString &other);

// All computers give it the same, so that they make one and not several.
qint64 idOfSecondContract(qint64 id, const QString &agreedText);

// The contracts that were split since: "Deal" for Hall.
QStringList splitContracts(const Tour &before, const Tour &now);
