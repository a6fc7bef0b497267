#pragma once
// What a client owes as far as the tour knows: each night at a venue is a line of its invoice.
#include "features/papers/domain/recipient.h"
#include "features/tours/domain/invoice.h"

// Why the user has to see the lines before anybody gets them.
enum class FeeDoubt { None, BilledBefore, NoPrice, NightWithoutPrice, TaxRates };

struct ClientFee {
    QList<Shared<InvoiceItem>> items; // at least one, by date; without a price where none is known
    std::optional<double> taxRate;
    QString taxRates; // "20 or 7", when the nights differ
    FeeDoubt doubt = FeeDoubt::None;
    bool isPriced() const; // one night at least
};
ClientFee feeOf(const Recipient &client, const Tour &tour);

QString tellDoubt(FeeDoubt doubt, const QStringList &clients);
