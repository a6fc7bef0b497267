#pragma once
// Invoices that were made on two computers without a connection may have the same number. Nobody gives one of them
// another unseen, for it may have been sent.
#include "features/tours/domain/tour.h"

// The numbers that several have now and had not before: "INV-103 for Hall and Club".
QStringList doubledNumbers(const Tour &before, const Tour &now);
