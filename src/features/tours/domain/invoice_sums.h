#pragma once
#include <QList>

struct Invoice;

// What an invoice says of its money, in whole cents. It adds up: the lines are the subtotal, and the last cent of the tax
// is what the total has beyond it.
struct InvoiceSums {
    QList<double> lines;
    double subtotal = 0, tax = 0, total = 0;
};
InvoiceSums sumsOf(const Invoice &invoice);
