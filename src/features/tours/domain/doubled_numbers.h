#pragma once
// What stands twice in a tour's invoices, as when two computers have made some without a connection. Nobody changes one
// of them unseen, for it may have been sent.
#include "features/tours/domain/tour.h"

// The numbers that several have now and had not before: "INV-103 for Hall and Club".
QStringList doubledNumbers(const Tour &before, const Tour &now);

// Two invoices that bill one client the same item. A deposit and the rest are two.
using DoubledBill = std::pair<Shared<Invoice>, Shared<Invoice>>;
QList<DoubledBill> doubledBills(const Tour &tour);
QStringList doubledBills(const Tour &before, const Tour &now); // since then: "Club in INV-103 and INV-107"
