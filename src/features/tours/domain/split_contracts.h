#pragma once
// Somebody may sign a contract while another changes its text. What was signed stays as it was signed, and the other text
// goes on beside it as a contract of its own.
#include "features/tours/domain/tour.h"

// Of that second contract. All computers give it the same, so that they make one and not several.
qint64 idBesideSigned(qint64 id, const QString &signedText);

// The contracts that were split since: "Deal" for Hall.
QStringList splitContracts(const Tour &before, const Tour &now);
