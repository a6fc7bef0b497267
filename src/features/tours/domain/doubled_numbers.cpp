#include "features/tours/domain/doubled_numbers.h"

#include "core/utils/formatters.h"
#include "features/tours/domain/invoice.h"

namespace {

using Clients = QMap<QString, QStringList>; // by the numbers of their invoices

Clients clientsOf(const Tour &tour) {
    Clients clients;
    for (const auto &invoice : tour.invoices) clients[invoice->invoiceNumber] << invoice->toName;
    return clients;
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
