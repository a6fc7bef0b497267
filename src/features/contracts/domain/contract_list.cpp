#include "features/contracts/domain/contract_list.h"

#include "core/values/stable_sort.h"
#include "features/papers/domain/paper_status.h"
#include "features/papers/domain/recipient.h"

namespace {

QList<Shared<SavedDocument>> newestFirst(const Tour &tour) {
    QList<Shared<SavedDocument>> contracts = tour.documents;
    stableSort(contracts, [](const auto &a, const auto &b) { return a->createdAt.isAfter(b->createdAt); });
    return contracts;
}

QStringList filtersOf(const SavedDocument &contract) {
    QStringList filters;
    if (countsAsSigned(contract)) filters << ContractFilter::isSigned;
    if (statusOf(contract) == PaperStatus::Issued) filters << ContractFilter::isAwaited;
    if (statusOf(contract) == PaperStatus::Open) filters << ContractFilter::isDraft;
    return filters;
}

PaperEntries entriesOf(const QList<Shared<SavedDocument>> &contracts) {
    PaperEntries entries;
    for (const auto &contract : contracts)
        entries.append({.key = keyOf(*contract),
                        .title = contract->documentName,
                        .client = contract->clientName.value_or(QString()),
                        .clientType = contract->clientType.value_or(QString()),
                        .filters = filtersOf(*contract)});
    return entries;
}

} // namespace

PaperEntries contractEntries(const Tour &tour) { return entriesOf(newestFirst(tour)); }

PaperEntries mailableContracts(const Tour &tour) {
    QList<Shared<SavedDocument>> contracts = newestFirst(tour);
    contracts.removeIf([](const auto &each) { return statusOf(*each) != PaperStatus::Open || !each->clientId; });
    if (contracts.isEmpty()) return {};
    const QSet<QString> reachable = reachableRecipients(tour);
    contracts.removeIf([&reachable](const auto &each) {
        return !reachable.contains(each->clientType.value_or(QString()) + '-' + *each->clientId);
    });
    return entriesOf(contracts);
}
