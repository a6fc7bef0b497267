#pragma once
// Numbers of invoices: "INV-104", "2026-0009", "Hall". They are counted on by the digits at their end,
// in "17/2026" by those in front of the year.
#include "features/tours/domain/tour.h"

#include <QSet>

QString nextInvoiceNumber(const Records<Invoice> &invoices); // after the highest one
QString incrementedNumber(const QString &number, qint64 steps);

// Gives out numbers that no invoice has, and none twice.
class FreeNumbers {
public:
    explicit FreeNumbers(const Records<Invoice> &invoices);
    bool take(const QString &number);      // false when it is in use
    QString takeFrom(const QString &base); // that one, else the next free one after it

private:
    QSet<QString> used;
};
