#include "features/tours/domain/doubled_numbers.h"

#include "core/utils/formatters.h"
#include "core/utils/text_direction.h"
#include "features/tours/domain/invoice.h"
#include "features/tours/domain/venue_names.h"

namespace {

using Clients = QMap<QString, QStringList>; // by the numbers of their invoices

Clients clientsOf(const Tour &tour) {
    Clients clients;
    for (const auto &invoice : tour.invoices) clients[invoice->invoiceNumber] << invoice->toName;
    return clients;
}

bool isSame(const InvoiceItem &one, const InvoiceItem &other) { // numbers first: there may be thousands of pairs
    return one.unitPrice.value_or(0) != 0 && one.unitPrice == other.unitPrice && one.quantity == other.quantity &&
           loose(one.description) == loose(other.description);
}

bool haveSameItem(const Invoice &one, const Invoice &other) {
    return std::ranges::any_of(one.items, [&other](const auto &item) {
        return std::ranges::any_of(other.items, [&item](const auto &each) { return isSame(*item, *each); });
    });
}

QStringList numbersOf(const DoubledBill &bill) {
    QStringList numbers{bill.first->invoiceNumber, bill.second->invoiceNumber};
    numbers.sort(); // the list may have another order next time
    return numbers;
}

} // namespace

QStringList doubledNumbers(const Tour &before, const Tour &now) {
    const Clients known = clientsOf(before);
    QStringList doubled;
    for (auto [number, clients] : clientsOf(now).asKeyValueRange()) {
        if (clients.size() < 2 || known.value(number).size() > 1) continue;
        clients.removeDuplicates();
        doubled << number + " for " + inOneLine(clients);
    }
    return doubled;
}

QList<DoubledBill> doubledBills(const Tour &tour) {
    QList<DoubledBill> doubled;
    const auto end = tour.invoices.end();
    for (auto one = tour.invoices.begin(); one != end; ++one)
        for (auto other = one + 1; other != end; ++other)
            if (haveSameItem(**one, **other) && haveSameClient(**one, **other)) doubled.append({*one, *other});
    return doubled;
}

QStringList doubledBills(const Tour &before, const Tour &now) {
    if (before.invoices == now.invoices) return {};
    QSet<QStringList> known;
    for (const DoubledBill &bill : doubledBills(before)) known << numbersOf(bill);
    QMap<QString, QStringList> numbers; // by client
    for (const DoubledBill &bill : doubledBills(now))
        if (!known.contains(numbersOf(bill))) numbers[bill.first->toName] << numbersOf(bill);
    QStringList doubled;
    for (auto [client, each] : numbers.asKeyValueRange()) {
        each.removeDuplicates();
        doubled << inLine(client) + " in " + inOneLine(each);
    }
    return doubled;
}
